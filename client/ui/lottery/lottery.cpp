/*
 * Shows the window with the draws for gold and diamonds, and a third panel for players with a high
 * enough VIP level. init builds the first two panels and starts two timers: the slower one brings
 * prices and countdowns up to date through OverLoad, the faster one makes buttons pulse. Lottery
 * and user events lead to OverLoad too, while the VIP heroes have an event of their own. Taps on
 * the draw buttons go to Draw, and the panels change when the events come back.
 */
#include <algorithm>

#include "client/core/client_events.h"
#include "client/core/reactions.h"
#include "client/systems/lottery_client.h"
#include "client/ui/framework/countdown.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/actions.h"
#include "client/ui/kit/hero_head.h"
#include "client/ui/kit/text_tools.h"
#include "client/ui/lottery/draw.h"
#include "client/ui/lottery/free_draws.h"
#include "common/data/npc_table.h"
#include "common/data/resources.h"
#include "common/data/script_config.h"
#include "common/model/user/user.h"
#include "common/systems/lottery/draws.h"
#include "common/world/game_host.h"
#include "engine/figures/armature.h"
#include "engine/scrolling/scroll_view.h"
#include "engine/widgets/image_view.h"

using namespace engine;

namespace {

// clang-format off
enum PanelTag {
    kTitle = 1, kView = 100,
    // The front page, and the page with the draws below it
    kStage = 220, kRays = 101, kChest = 102, kFreeDraws = 103, kCoin = 104, kPrice = 106, kLook = 107, kLookArrow = 120,
    kOnceFreeDraws = 108, kOnceCoin = 109, kOncePrice = 111, kOnce = 112,
    kTenNote = 114, kTenCoin = 115, kTenPrice = 117, kTen = 118, kTenArrow = 403,
};
enum VipTag {
    kVipView = 3, kVipFirstHero = 10, kVipLookPrice = 22, kVipLook = 23, kVipFirstHeroAgain = 26,
    kVipPrice = 43, kVipDraw = 45, kVipArrow = 120, kVipRays = 101,
};
// clang-format on

constexpr int kHeroTag = 1000;  // and on, beside the places of the heroes
constexpr float kGap = 35;      // from the middle to each of two panels
constexpr float kNarrowGap = 10;
constexpr float kNarrowScale = 0.9f;  // of three panels
constexpr float kBelowMiddle = 20;
constexpr Vec2 kBeckoning{10, 0};  // of an arrow

void Turn(Node& rays) {
    rays.Run(act::Forever(act::RotateBy(20, 360)));
}

// One kind of draw: a chest to look at, and below it the draws. A free draw that waits for long makes its buttons
// pulse.
class CDrawPanel : public CWidgets {
public:
    CDrawPanel(Node* root, uint8_t kind) : CWidgets(root), m_kind(kind) {}

    void Build();
    void Refresh();
    void Pulse();

private:
    bool IsGold() const { return m_kind == kGoldLottery; }
    void ShowFreeDraws(const CGameUser& user);
    void ShowPrice(int tag, int coin, int price);

    uint8_t m_kind;
    // Survives between calls of Pulse, together with m_step, which holds the direction of the
    // change.
    int m_brightness = 255;
    int m_step = -20;
};

// Both kinds use the same layout, so pictures, texts and the chest are set here by kind. Call it
// once, as it starts endless animations.
void CDrawPanel::Build() {
    Get<ImageView>(kStage).SetFrame(IsGold() ? "decorate_97.png" : "ui_20.png");
    const char* coin = IsGold() ? "decorate_03.png" : "decorate_04.png";
    for (const int tag : {kCoin, kOnceCoin, kTenCoin}) Get<ImageView>(tag).SetFrame(coin);
    SetText(kTitle, LanStringFind(IsGold() ? "ITEM_BOX_GOLD" : "ITEM_BOX_RMB"));
    SetText(kTenNote, LanStringFind(IsGold() ? "ITEM_BOX_GOLD_10" : "ITEM_BOX_RMB_10"));
    const char* chest = IsGold() ? "res/texiao/draw_gold.ExportJson" : "res/texiao/draw_diamond.ExportJson";
    if (Armature* waiting = Get(kChest).Add(Armature::FromFile(chest), At(0, 0))) waiting->Play("baoxiangyaohuang");

    Turn(Get(kRays));
    Bob(Get(kLookArrow), kBeckoning);
    Bob(Get(kTenArrow), kBeckoning);
    // The callbacks hold the scroll view or the kind but not this, because LoadSutdioRes moves the
    // panel into a vector after Build.
    OnTap(kLook, [view = &Get<ScrollView>(kView)] { view->ScrollTo({0, 0}, 0.2f); });
    OnTap(kOnce, [kind = m_kind] { Draw(kind, false, EFullBag::kAskFirst); });
    OnTap(kTen, [kind = m_kind] { Draw(kind, true, EFullBag::kAskFirst); });
}

// Front page and single draw show the same price, since the front page advertises the single draw.
void CDrawPanel::Refresh() {
    const CGameUser* user = GetUser();
    if (!user) return;
    ShowFreeDraws(*user);
    ShowPrice(kPrice, kCoin, PriceOfDraw(*user, m_kind, false));
    ShowPrice(kOncePrice, kOnceCoin, PriceOfDraw(*user, m_kind, false));
    ShowPrice(kTenPrice, kTenCoin, PriceOfDraw(*user, m_kind, true));
}

void CDrawPanel::ShowFreeDraws(const CGameUser& user) {
    // Calculated in 64 bits and in seconds: with nextFreeTime at 1000 and the server at 940, the
    // countdown shows 60. From 0 on there is no countdown; gold then shows its count of free
    // draws, and diamonds show nothing.
    const int64_t wait = int64_t{(IsGold() ? user.lottery.gold : user.lottery.diamond).nextFreeTime} - GetServerTime();
    std::string text;
    if (wait > 0) {
        text = FormatDuration(LanStringFind("ITEM_BOX_COUNT_TIME"), wait);
    } else if (IsGold()) {
        text = FormatText(LanStringFind("ITEM_BOX_COUNT"), user.lottery.freeGoldDraws, GetLottery().freeGoldDraws);
    }
    SetText(kFreeDraws, text);
    SetText(kOnceFreeDraws, text);
}

void CDrawPanel::ShowPrice(int tag, int coin, int price) {
    // A price of 0 becomes the text for a free draw, and the coin beside it disappears.
    SetText(tag, price == 0 ? LanStringFind("ITEM_BOX_FREE") : numToThreeString(price));
    Show(coin, price > 0);
}

void CDrawPanel::Pulse() {
    constexpr int kDarkest = 195;  // darker, it would look locked
    const CGameUser* user = GetUser();
    if (user && HasWaitingDraw(*user, m_kind)) {
        // From 255 the steps are 235, 215, 195. The next would be 175, so the direction turns and
        // the value stays at 195 for one tick, then rises again. At the top, 275 turns it back in
        // the same way.
        m_brightness += m_step;
        if (m_brightness < kDarkest || m_brightness > 255) m_step = -m_step;
        // Also needed for the cast below, as 275 wouldn't fit into a uint8_t.
        m_brightness = std::clamp(m_brightness, kDarkest, 255);
    } else {
        // m_step keeps its sign. If it still points upwards when the next pulse begins, the first
        // tick turns it.
        m_brightness = 255;
    }
    const auto shade = static_cast<uint8_t>(m_brightness);
    for (const int button : {kLook, kOnce}) Get(button).SetColor({shade, shade, shade});
}

// The draws for gold and for diamonds, and those for VIP players.
class CGameLottery : public CGameBaseLayer {
public:
    bool init() override;
    void OpenUI() override { OverLoad(); }

    void OverLoad();
    void RefreshVipLottery();

private:
    bool LoadSutdioRes();
    void LoadVipLottery();
    void PlacePanels();
    void updataTime(float) { OverLoad(); }
    void updataTimeButton(float);

    // Gold first, then diamonds, which is also their order from left to right.
    std::vector<CDrawPanel> m_panels;
    // Has no root until LoadVipLottery has built the panel, so check Root() before using it.
    CWidgets m_vip;
};

const RegisterWindow<CGameLottery> window(kFuncLottery, kBelowBars);

CGameLottery* OpenDraws() {
    return FindWindow<CGameLottery>(kFuncLottery);
}

const RegisterReactions reactions("lottery", [](CReactions& on) {
    const auto refresh = [] {
        if (CGameLottery* draws = OpenDraws()) draws->OverLoad();
    };
    on.Event(EVENT_LOTTERY, refresh);
    on.Event(CEV_USER_UPDATED, refresh);
    on.Event(EVENT_VIP_LOTTERY, [] {
        if (CGameLottery* draws = OpenDraws()) draws->RefreshVipLottery();
    });
    // Works without the window, because the message has its own prompt.
    on.Event(EVENT_LOTTERY_ERROR, [](uint8_t error) { ShowVipLotteryError(error); });
});

bool CGameLottery::init() {
    LoadPlist({"res/plist/itembox.plist"});
    if (!GetUser() || !LoadSutdioRes()) return false;
    SetReturn("button_18.png");
    ReturnBreathingLight();
    // Needs the panels from LoadSutdioRes, and adds the VIP panel if the player may already see
    // it.
    OverLoad();
    Every(0.5f, &CGameLottery::updataTime);
    Every(0.1f, &CGameLottery::updataTimeButton);
    return true;
}

bool CGameLottery::LoadSutdioRes() {
    for (const uint8_t kind : {kGoldLottery, kDiamondLottery}) {
        Widget* panel = Add(LoadGameLayout("res/ItemBox_1.ExportJson"));
        if (!panel) return false;
        CDrawPanel draws(panel, kind);
        draws.Build();
        // Checked after Build, so a layout that lacks one of the widgets makes init fail.
        if (!draws.HasAllWidgets()) return false;
        m_panels.push_back(std::move(draws));
    }
    PlacePanels();
    return true;
}

// Two stand apart; three stand close together, and a little smaller.
void CGameLottery::PlacePanels() {
    std::vector<Node*> panels;
    for (const CDrawPanel& panel : m_panels) panels.push_back(panel.Root());
    if (m_vip.Root()) panels.push_back(m_vip.Root());
    const bool isRow = panels.size() > 2;
    const float scale = isRow ? kNarrowScale : 1;
    const float gap = isRow ? kNarrowGap : 2 * kGap;
    const float width = panels.front()->Width() * scale;
    // The width of the whole row, without a gap after the last panel. Two panels of 400 take 2 *
    // (400 + 70) - 70 = 870. In a window of 960 the first then stands at 45 and the second at 515,
    // which leaves 45 on the right.
    const float all = static_cast<float>(panels.size()) * (width + gap) - gap;
    float x = (Width() - all) / 2;
    for (Node* panel : panels) {
        panel->SetScale(scale);
        panel->SetPosition({x, (Height() - panel->Height() * scale) / 2 - kBelowMiddle});
        x += width + gap;
    }
}

// The player may have reached the VIP level for it in the meantime.
void CGameLottery::LoadVipLottery() {
    if (m_vip.Root() || !GetUser() || GetUser()->GetVipLevel() <= CGsCfg::ShowVipLottery) return;
    m_vip = CWidgets(Add(LoadGameLayout("res/ItemBox_3.ExportJson")));
    if (!m_vip.Root()) return;
    for (const int tag : {kVipLookPrice, kVipPrice}) m_vip.SetText(tag, numToThreeString(CGsCfg::VipLotteryDiamond));
    Turn(m_vip.Get(kVipRays));
    Bob(m_vip.Get(kVipArrow), kBeckoning);
    m_vip.OnTap(kVipLook, [view = &m_vip.Get<ScrollView>(kVipView)] { view->ScrollTo({0, 0}, 0.2f); });
    m_vip.OnTap(kVipDraw, [] { Draw(kVipLottery, false, EFullBag::kAskFirst); });
    RefreshVipLottery();
    // The other panels must move closer together and shrink, now that there are three.
    PlacePanels();
}

void CGameLottery::OverLoad() {
    LoadVipLottery();
    for (CDrawPanel& panel : m_panels) panel.Refresh();
}

// Each hero appears on both pages, so hero 2 belongs to the places 12 and 28.
void CGameLottery::RefreshVipLottery() {
    if (!m_vip.Root() || !Lottery()) return;
    const auto& heroes = Lottery()->VipPeriod().heroes;
    for (int i = 0; i < static_cast<int>(heroes.size()); ++i) {
        const SNpc* npc = ResFindNpc(static_cast<int>(heroes[i]));
        for (const int first : {kVipFirstHero, kVipFirstHeroAgain}) {
            const int tag = first + i;
            Node& page = *m_vip.Get(tag).Parent();
            // Takes away the head of the last refresh, found by its own tag, such as 1012 for
            // place 12. This comes before the check of npc, so a hero without a row leaves no old
            // head behind.
            page.RemoveChild(kHeroTag + tag);
            if (!npc) continue;
            const Ref<CHeroHead> head =
                CHeroHead::CreateHead(npc->head, npc->defaultColorLevel, npc->campType, npc->defaultStartLevel);
            // The new head gets that tag, so that the next refresh can find it.
            if (Node* shown = m_vip.Replace(tag, head)) shown->SetTag(kHeroTag + tag);
        }
    }
}

void CGameLottery::updataTimeButton(float) {
    for (CDrawPanel& panel : m_panels) panel.Pulse();
}

}  // namespace
