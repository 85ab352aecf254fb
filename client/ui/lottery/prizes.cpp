// What a draw has brought. A chest bursts open, and the prizes fly out of it one after the other.

#include <utility>

#include "client/core/reactions.h"
#include "client/systems/lottery_client.h"
#include "client/ui/framework/press.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/hero_reveal.h"
#include "client/ui/kit/reward_icon.h"
#include "client/ui/kit/text_tools.h"
#include "client/ui/kit/wearers.h"
#include "client/ui/lottery/draw.h"
#include "common/model/item/item_tables.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_system.h"
#include "common/systems/item/item_system.h"
#include "common/systems/lottery/draws.h"
#include "common/world/game_host.h"
#include "engine/figures/armature.h"
#include "engine/pictures/sprite.h"
#include "engine/widgets/image_view.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    kFirstPlace = 1,  // and on, in two rows of five
    kChest = 100, kLight = 101, kAgainPrice = 200, kCoin = 201, kPrice = 202,
    kAgain = 250, kOk = 300, kBonus = 302, kBonusNote = 400,
    kUpperPart = 500, kGround = 501, kInset = 502,
    kPrizes = 8000,  // the node that holds them
};
// clang-format on

constexpr float kPause = 0.3f;  // from one prize to the next
constexpr float kFlight = 0.2f;
constexpr const char* kChests[] = {"res/texiao/draw_gold.ExportJson", "res/texiao/draw_diamond.ExportJson",
                                   "res/texiao/draw_vip.ExportJson"};

// Where the prizes of a draw stand: one alone, the six of a VIP draw around the middle, or ten.
int PlaceOf(size_t index, size_t count) {
    constexpr int kOfSix[] = {2, 3, 4, 7, 8, 9};
    if (count == 1) return 3;
    return count == std::size(kOfSix) ? kOfSix[index] : kFirstPlace + static_cast<int>(index);
}

// A hero that the player already has arrives as soul stones.
SReward RewardOf(const SLotteryItem& prize) {
    const SCallHero* call =
        prize.owned && HeroSystem_Shared() ? HeroSystem_Shared()->FindCallHero(prize.HeroId()) : nullptr;
    return {call ? static_cast<int32_t>(call->soulId) : prize.id, prize.count};
}

bool IsPrecious(const SLotteryItem& prize) {
    constexpr int kGolden = 5;
    const CItemBaseClass* item = ItemSystem_Shared()->GetItemBaseClass(prize.id);
    return prize.HeroId() != 0 || (item && (item->GetBagType() == kBagSoulStones || item->defaultColor == kGolden));
}

class CGameLS : public CGameBaseLayer {
public:
    CGameLS() : CGameBaseLayer(175) {}
    bool init() override;

    void OverLoad(uint8_t kind, const std::vector<SLotteryItem>& prizes);
    void GoOn() { Every(kPause, &CGameLS::UpdataAction); }

private:
    bool LoadWidgets();
    void FitRows(int rows);
    void OpenChest();
    void ShowPrice();
    void ShowBonus();
    void UpdataAction(float);
    void PresentHero(const SLotteryItem& hero);
    void AddPrize(const SLotteryItem& prize, Vec2 place);
    void PutGlow(Vec2 place);
    void TouchEvent_Again();

    uint8_t m_kind = kGoldLottery;
    std::vector<SLotteryItem> m_prizes;
    size_t m_next = 0;
    bool m_heroSeen = false;  // the next prize is a hero, who has already been presented
    int m_rows = 2;           // for which the layout has room now
    Node* m_icons = nullptr;
};

const RegisterWindow<CGameLS> window(kFuncLotteryResult);

const RegisterReactions reactions("lottery prizes", [](CReactions& on) {
    on.Event(EVENT_LOTTERY, [](uint8_t kind, const std::vector<SLotteryItem>* prizes) {
        if (prizes->empty()) return;  // refused
        if (auto* popup = OpenWindow<CGameLS>(kFuncLotteryResult)) popup->OverLoad(kind, *prizes);
    });
});

bool CGameLS::init() {
    LoadPlist({"res/plist/itembox.plist"});
    CloseUnlessFilled();
    return true;
}

bool CGameLS::LoadWidgets() {
    if (Root()) return true;
    if (!LoadLayout("res/ItemBox_2.ExportJson")) return false;
    Get(kLight).Run(act::Forever(act::RotateBy(18, 360)));
    OnTap(kAgain, [this] { TouchEvent_Again(); });
    OnTap(kOk, [this] { CloseSoon(); });
    return HasAllWidgets();
}

void CGameLS::OverLoad(uint8_t kind, const std::vector<SLotteryItem>& prizes) {
    if (!LoadWidgets()) return CloseUI();
    m_kind = kind;
    m_prizes = prizes;
    m_next = 0;
    m_heroSeen = false;
    Get(kUpperPart).RemoveChild(kPrizes);
    m_icons = &Get(kUpperPart).Put<Node>(At(0, 0).Z(1).Tag(kPrizes));
    FitRows(prizes.size() > 1 ? 2 : 1);
    for (const int tag : {kAgain, kOk, kAgainPrice}) Show(tag, false);
    OpenChest();
    ShowPrice();
    ShowBonus();
    StopTimer(&CGameLS::UpdataAction);
    After(0.4f, [this] { GoOn(); });  // the lid is open by then
}

void CGameLS::FitRows(int rows) {
    constexpr float kRowHeight = 112;
    const float change = kRowHeight * static_cast<float>(rows - std::exchange(m_rows, rows));
    for (const int ground : {kGround, kInset}) {
        Widget& picture = Get(ground);
        picture.SetSize({picture.Width(), picture.Height() + change});
    }
    for (const int part : {kLight, kUpperPart}) Get(part).SetY(Get(part).Position().y + change);
    Root()->SetY(Root()->Position().y - change / 2);
}

void CGameLS::OpenChest() {
    Widget& place = Get(kChest);
    place.RemoveChildren();
    Armature* chest = place.Add(Armature::FromFile(kChests[m_kind % std::size(kChests)]), At(0, 0));
    if (chest) chest->Play("baoxiangdakai");
}

void CGameLS::ShowPrice() {
    if (!GetUser()) return;
    const int price = PriceOfDraw(*GetUser(), m_kind, m_prizes.size() > 1);
    Get<ImageView>(kCoin).SetFrame(m_kind == kGoldLottery ? "decorate_03.png" : "decorate_04.png");
    Show(kCoin, price > 0);
    SetText(kPrice, price == 0 ? LanStringFind("ITEM_BOX_FREE") : numToThreeString(price));
}

void CGameLS::ShowBonus() {
    Widget& place = Get(kBonus);
    place.RemoveChildren();
    std::optional<SReward> bonus = BonusOfDraw(m_kind);
    if (bonus) {
        bonus->count *= static_cast<int>(m_prizes.size());
        place.Add(CreateRewardIcon(*bonus), At(place.Middle()));
    }
    Show(kBonus, bonus.has_value());
    Show(kBonusNote, bonus.has_value());
}

void CGameLS::UpdataAction(float) {
    if (m_next >= m_prizes.size()) {
        StopTimer(&CGameLS::UpdataAction);
        for (const int tag : {kAgain, kOk, kAgainPrice}) Show(tag, true);
        PauseTaps(Get(kAgain));  // an impatient tap on the prizes must not pay for another draw
        return;
    }
    const SLotteryItem& prize = m_prizes[m_next];
    if (prize.HeroId() != 0 && !m_heroSeen) return PresentHero(prize);
    m_heroSeen = false;
    AddPrize(prize, Get(PlaceOf(m_next, m_prizes.size())).Position());
    ++m_next;
}

// The hero's prize and the rest wait until the player has seen the hero. Another draw may have replaced this one by
// then.
void CGameLS::PresentHero(const SLotteryItem& hero) {
    m_heroSeen = true;
    StopTimer(&CGameLS::UpdataAction);
    RevealHero(hero.HeroId(), hero.owned != 0, [] {
        if (auto* popup = FindWindow<CGameLS>(kFuncLotteryResult)) popup->GoOn();
    });
}

void CGameLS::AddPrize(const SLotteryItem& prize, Vec2 place) {
    const SReward reward = RewardOf(prize);
    Node* icon = m_icons->Add(CreateRewardIcon(reward), At(Get(kChest).Position()));
    if (!icon) return;
    if (reward.Kind() == ERewardKind::Item) MarkForWearers(*icon, reward.code);
    icon->Run(act::Together({act::RotateBy(kFlight, 360), act::MoveTo(kFlight, place)}));
    if (IsPrecious(prize)) After(kFlight, [this, place] { PutGlow(place); });
}

void CGameLS::PutGlow(Vec2 place) {
    constexpr int kBehindTheIcons = -1;
    Sprite& glow = m_icons->Put<Sprite>(At(place).Scale(0.5f).Z(kBehindTheIcons), "decorate_125.png");
    glow.Run(act::Forever(act::RotateBy(3, 360)));
}

// It closes at once, because the answer opens it again.
void CGameLS::TouchEvent_Again() {
    CloseUI();
    Draw(m_kind, m_prizes.size() > 1, EFullBag::kIgnore);
}

}  // namespace
