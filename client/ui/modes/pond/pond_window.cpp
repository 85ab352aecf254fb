// The wishing pond: five shells that are opened in turn, and a list of what they have brought today.

#include "client/core/client_events.h"
#include "client/core/reactions.h"
#include "client/systems/pond_client.h"
#include "client/ui/framework/marks.h"
#include "client/ui/framework/spending.h"
#include "client/ui/framework/toast.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/item_icon.h"
#include "client/ui/kit/text_tools.h"
#include "client/ui/kit/ui_text.h"
#include "common/data/vip_table.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/systems/item/item_system.h"
#include "common/systems/pond/user_pond.h"
#include "common/systems/recharge/recharge_system.h"
#include "common/world/game_host.h"
#include "engine/scrolling/scroll_view.h"
#include "engine/widgets/image_view.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    // The shells have consecutive tags from kFirstShell, 100 to 104. The start of the flight, the
    // spring and the waterfall are read for their positions.
    kPond = 5, kList = 51, kFirstShell = 100,
    kShellCoin = 25, kShellPrice = 24, kOpen = 26,
    kResetsLeft = 16, kResetCoin = 17, kResetPrice = 18, kReset = 20, kResetWord = 21,
    kFlightStart = 1000, kSpring = 1001, kWaterfall = 1002,
};
// clang-format on

constexpr const char* Shell_Open[] = {"decorate_203_s.png", "decorate_204_s.png", "decorate_205_s.png",
                                      "decorate_206_s.png", "decorate_207_s.png"};
// In the same order as Shell_Open, so one index gives both pictures of a shell.
constexpr const char* Shell_Close[] = {"decorate_203.png", "decorate_204.png", "decorate_205.png", "decorate_206.png",
                                       "decorate_207.png"};

constexpr SError kErrors[] = {
    {kPondUnknownPrice, "BATTLE_INFO_IDX"},
    {kPondAtFirstShell, "UI_POND_AT_FIRST", SError::kToast},
    {kPondNoMoreToBuy, "UI_POND_NO_MORE", SError::kToast},
    {kPondLacksDiamonds, "UI_NOR_RMB", SError::kOfferDiamonds},
    {kPondLacksGold, "NOT_ENOUGH_MONEY", SError::kOfferGold},
};

// No price when the index names no shell. Spend gets this function along with the price the player
// saw.
std::optional<int64_t> ShellPrice(const CGameUser& user) {
    SShellData shell;
    if (!CUserPond::GetCurShellData(user.GetPond().shellIndex, shell)) return std::nullopt;
    return shell.price;
}

std::optional<int64_t> ResetPrice(const CGameUser& user) {
    return CGsPondMgr::ResetPrice(user);
}

// OverLoad redraws the shells, the price and the resets; OpenUI also rebuilds the list of finds.
// The two are separate because a new find must not appear in the list before its icon has flown
// there.
class CGamePondLayer : public CGameBaseLayer {
public:
    bool init() override;
    void OpenUI() override;  // redraws all that is shown

    void OverLoad();
    void AddItemAction(uint32_t itemId, int count);

private:
    void UpdataShellIcon();
    void UpdataShellNeedCount();
    void UpdataResetCount();
    void UpdataGetItem();
    void TouchEvent_Shell();
    void TouchEvent_Reset();
    void TouchEvent_BuyResetCount();

    Armature* m_frame = nullptr;  // around the next shell
    bool m_isFlying = false;      // a find is on its way into the list
};

const RegisterWindow<CGamePondLayer> window(kFuncPond);

const RegisterReactions reactions("pond", [](CReactions& on) {
    // Looked up at each event, since the window may have been closed or opened anew in the
    // meantime.
    const auto opened = [] { return FindWindow<CGamePondLayer>(kFuncPond); };
    const auto refresh = [opened] {
        if (opened()) opened()->OverLoad();
    };
    on.Event(CEV_POND_RESET, refresh);
    on.Event(CEV_POND_RESET_BOUGHT, refresh);
    // An answer may have been lost, or the player's VIP level may allow more resets.
    for (qo_lib::QoEventDefine* event : {&EV_UserCrossDay, &CEV_USER_UPDATED, &EVENT_RECHARGE, &EV_UserRewardVip}) {
        on.Event(*event, [opened] {
            if (opened()) opened()->OpenUI();
        });
    }
    on.Event(CEV_POND_SHELL, [opened](int itemId, int count) {
        if (!opened()) return;
        // The shells move on at once, while the list waits: OverLoad leaves it alone, and
        // AddItemAction updates it when the icon lands.
        opened()->OverLoad();
        opened()->AddItemAction(static_cast<uint32_t>(itemId), count);
    });
});

bool CGamePondLayer::init() {
    constexpr int kEffectZ = 10;
    constexpr int kShellZ = 9;
    LoadPlist({"res/plist/blessing.plist"});
    addFontPlist({"babel_bag_blessing_city.plist"});
    if (!GetUser() || !LoadLayout("res/pond_1.ExportJson")) return false;
    SetReturn("button_18.png");
    ReturnBreathingLight();
    for (size_t i = 0; i < std::size(Shell_Open); ++i) Get(kFirstShell + static_cast<int>(i)).SetZ(kShellZ);

    Widget& pond = Get(kPond);
    AddEffect(pond, "res/texiao/quanyan.ExportJson", "quanyan", At(Get(kSpring).Position()));
    AddEffect(pond, "res/texiao/pubu.ExportJson", "Animation2", At(Get(kWaterfall).Position()));
    // The middle is just a first place. UpdataShellIcon moves the frame to the current shell, and
    // its z of 10 keeps it above the shells at 9.
    m_frame = AddEffect(pond, kShiningFrame, "Animation3", At(pond.Middle()).Scale(0.7f).Z(kEffectZ));

    OnTap(kOpen, [this] { TouchEvent_Shell(); });
    OnTap(kReset, [this] {
        if (!GetUser()) return;
        // While resets are left the button uses one; after that it offers to buy more.
        CGsPondMgr::ResetsLeft(*GetUser()) > 0 ? TouchEvent_Reset() : TouchEvent_BuyResetCount();
    });
    // Comes after the frame is created, because drawing the shells also places it.
    OpenUI();
    return HasAllWidgets();
}

void CGamePondLayer::OpenUI() {
    if (!GetUser()) return;
    OverLoad();
    if (!m_isFlying) UpdataGetItem();  // a find that lands does so itself
}

void CGamePondLayer::OverLoad() {
    if (!GetUser()) return;
    UpdataShellIcon();
    UpdataShellNeedCount();
    UpdataResetCount();
}

void CGamePondLayer::UpdataShellIcon() {
    const int current = GetUser()->GetPond().shellIndex;
    // Shells count from 1, tags and pictures from 0. With 3 as the current shell, 1 and 2 are
    // drawn open, the others closed, and the frame goes to tag 102. When the index is past the
    // last shell, all are open and the frame stays where it was.
    for (int shell = 1; shell <= CUserPond::kShells; ++shell) {
        auto& picture = Get<ImageView>(kFirstShell + shell - 1);
        picture.SetFrame(shell < current ? Shell_Open[shell - 1] : Shell_Close[shell - 1]);
        if (shell == current && m_frame) m_frame->SetPosition(picture.Position());
    }
}

void CGamePondLayer::UpdataShellNeedCount() {
    SShellData shell;
    CUserPond::GetCurShellData(GetUser()->GetPond().shellIndex, shell);
    Get<ImageView>(kShellCoin)
        .SetFrame(shell.currency == SShellData::kDiamonds ? "decorate_04.png" : "decorate_03.png");
    SetText(kShellPrice, numToThreeString(shell.price));
}

void CGamePondLayer::UpdataResetCount() {
    const int left = CGsPondMgr::ResetsLeft(*GetUser());
    const SVipInfo* vip = GetUser()->GetVipInfo();
    // A price is shown when no reset is left and the player's VIP level has prices for more. This
    // also guarantees below that vip isn't null and the price list isn't empty.
    const bool isSold = left == 0 && vip && !vip->pondBuy.empty();
    SetText(kResetsLeft, std::to_string(left));
    if (Get(kResetPrice).IsVisible() != isSold) PauseTaps(Get(kReset));  // who resets it mustn't pay for the next time
    for (const int tag : {kResetCoin, kResetPrice}) Show(tag, isSold);
    if (isSold) {
        // The last price holds for all further purchases. With prices of 10, 20 and 30, one
        // earlier purchase leads to 20, and five lead to 30.
        const size_t next = std::min<size_t>(GetUser()->GetPond().purchases, vip->pondBuy.size() - 1);
        SetText(kResetPrice, numToThreeString(vip->pondBuy[next]));
    }
    Get<ImageView>(kResetWord).SetFrame(left > 0 ? "font_235.png" : "font_234.png");
}

// The newest on top.
void CGamePondLayer::UpdataGetItem() {
    constexpr float kIcon = 80;
    constexpr float kStep = 90;
    constexpr float kScale = 0.6f;
    auto& list = Get<ScrollView>(kList);
    // Rebuilt from nothing each time, so finds of an earlier day don't linger.
    list.RemoveChildren();
    const std::vector<CUserPond::GotItem>& finds = GetUser()->GetPond().gotItems;
    const auto count = static_cast<float>(finds.size());
    // Rows are 90 apart and 80 high, so the last one needs no gap below it. Three finds take 260;
    // their centres are at 220, 130 and 40, and the lowest row ends exactly at 0.
    list.SetContentSize({list.Width(), count * kStep - (kStep - kIcon)});
    float y = list.ContentSize().height - kIcon / 2;
    // The finds are stored oldest first, so they are read backwards. The step down is part of the
    // loop's header, so an item without an icon leaves its row blank.
    for (auto find = finds.rbegin(); find != finds.rend(); ++find, y -= kStep) {
        const CItemBaseClass* item = ItemSystem_Shared()->GetItemBaseClass(find->itemId);
        const Ref<CGameItemIcon> icon = CGameItemIcon::CreateItemIcon(item);
        if (!icon) continue;
        list.Add(icon, At(5, y).Anchor(kLeft).Scale(kScale));
        // A margin of 5 on both sides of the scaled icon: one that is 100 wide takes 60, and the
        // name starts at 70.
        const float x = 5 + icon->Width() * kScale + 5;
        Text& name = list.Put<CGameUiText>(At(x, y).Anchor(kLeft), FormatText("%s x%d", item->name, int{find->count}),
                                           TextStyle(21).Outlined());
        FitText(name, {list.Width() - x - 4, kIcon});
    }
    list.JumpToTop();
}

void CGamePondLayer::AddItemAction(uint32_t itemId, int count) {
    constexpr Vec2 kLanding{694, 326};
    const Ref<CGameItemIcon> icon =
        CGameItemIcon::CreateItemIcon(ItemSystem_Shared()->GetItemBaseClass(itemId), count, true);
    // Without an icon there is nothing to fly, so the find goes into the list at once.
    if (!icon) return UpdataGetItem();
    constexpr int kFlightZ = 20;
    // Until the landing this blocks another shell and keeps OpenUI from showing the find too
    // early.
    m_isFlying = true;
    // Lets the parts of the icon fade in together with it, from the zero opacity set next.
    icon->CascadeOpacity(true);
    icon->SetOpacity(0);
    Get(kPond).Add(icon, At(Get(kFlightStart).Position()).Scale(0.8f).Z(kFlightZ));
    const auto land = [this] {
        m_isFlying = false;
        if (GetUser()) UpdataGetItem();
    };
    // Half a second to appear, then a full turn during the flight of 0.2 seconds. The list is
    // filled in the same sequence that removes the icon, so the find seems to drop into it.
    icon->Run(act::Sequence({act::FadeIn(0.5f), act::Together({act::RotateBy(0.2f, 360), act::MoveTo(0.2f, kLanding)}),
                             act::Call(land), act::Remove()}));
}

void CGamePondLayer::TouchEvent_Shell() {
    if (m_isFlying || !GetUser()) return;
    SShellData shell;
    // Besides checking, this fills in the shell, whose currency and price are used below.
    const EPondError error = CGsPondMgr::CheckRes(GetUser(), GetUser()->GetPond().shellIndex, shell);
    if (ShowErrorOf(kErrors, error)) return;
    const ECoin coin = shell.currency == SShellData::kDiamonds ? ECoin::kDiamonds : ECoin::kGold;
    Spend(this, {{coin, shell.price}, ShellPrice, [] { CGsPontCltSystem()->Send_Shell(GetUser()); }});
}

void CGamePondLayer::TouchEvent_Reset() {
    // Sending returns an error code too, so a refused reset is explained to the player here.
    if (CGsPontCltSystem()) ShowErrorOf(kErrors, CGsPontCltSystem()->Send_Reset(GetUser()));
}

void CGamePondLayer::TouchEvent_BuyResetCount() {
    // The check runs first and has its error shown; the user is tested after it, before being
    // dereferenced below.
    if (ShowErrorOf(kErrors, CGsPondMgr::CheckBuyCount(GetUser())) || !GetUser()) return;
    const std::optional<int64_t> price = ResetPrice(*GetUser());
    if (!price) return;
    Spend(this, {{ECoin::kDiamonds, *price}, ResetPrice, [] { CGsPontCltSystem()->Send_BuyResetCount(GetUser()); }});
}

}  // namespace
