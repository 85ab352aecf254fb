/*
 * Shows the tower's window and carries out what the player taps there. Taps on a door, a chest or
 * the buttons check the climb in the user's data, then open a popup, ask for confirmation or send
 * a request through BabelSystem. The answers come back as events, whose reactions look for the
 * open window and let it redraw, scroll or show a reward. ResetFloor rebuilds the list of floors
 * from the user's data, while JumpToFloor scrolls it and records the floor in m_floor.
 */
#include <algorithm>
#include <vector>

#include "client/core/client_events.h"
#include "client/core/reactions.h"
#include "client/systems/family_client.h"
#include "client/systems/tower_client.h"
#include "client/ui/framework/spending.h"
#include "client/ui/framework/window_dispatcher.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/actions.h"
#include "client/ui/kit/adaptive_desc.h"
#include "client/ui/kit/vip_limit.h"
#include "client/ui/line_up/line_up.h"
#include "client/ui/modes/rival_popup.h"
#include "client/ui/modes/tower/floor.h"
#include "client/ui/modes/tower/reward.h"
#include "client/ui/shop/shop_window.h"
#include "common/data/resources.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"
#include "engine/pictures/sprite.h"
#include "engine/scrolling/scroll_view.h"
#include "qo_lib/ini.h"

using namespace engine;

namespace {

enum WidgetTag { kBar = 1, kFloors = 2, kRules = 4, kShop = 6, kReset = 7, kResetsLeft = 12, kClimb = 20 };

constexpr int kShownFloors = 5;
constexpr int kInFront = 10;

// The tower: five floors around the player's current one, the player's options there, and the entrance to its shop.
class CGameBabelBackUI : public CGameBaseLayer {
public:
    bool init() override;
    void onEnter() override;

    static void ShowError(BabelError error);
    void OnPlayerChanged() override { ShowResetsLeft(); }  // the player's VIP level may allow more
    void ShowClimb();
    void JumpToFloor();
    void ShowReward(const STowerClimb& gain);

private:
    void ResetFloor();
    void ShowResetsLeft();

    void TouchEvent_Button_Enemy(int floor);
    void TouchEvent_Button_Chest();
    void TouchEvent_Button_Reset();
    void TouchEvent_Button_Fast();

    int m_floor = 0;  // the one to which it has jumped
};

const RegisterWindow<CGameBabelBackUI> window(kFuncTower);

// Null while the tower's window isn't open. The reactions stay registered regardless of the
// window, so they ask here at the time of the event instead of keeping a pointer.
CGameBabelBackUI* Opened() {
    return FindWindow<CGameBabelBackUI>(kFuncTower);
}

const RegisterReactions reactions("tower", [](CReactions& on) {
    on.Event(CEV_TOWER_TOLD, [] {
        if (Opened()) Opened()->ShowClimb();
    });
    on.Event(CEV_TOWER_FOUGHT, [] {
        if (Opened()) Opened()->JumpToFloor();
    });
    on.Event(CEV_TOWER_REWARD, [](const STowerClimb* gain) {
        if (Opened()) Opened()->ShowReward(*gain);
    });
    // Needs no open window: ShowError is static and works from the user's data alone.
    on.Event(CEV_TOWER_REFUSED, [](int error) { CGameBabelBackUI::ShowError(static_cast<BabelError>(error)); });
});

int LastFloor() {
    return GetSpecialSetting("babel", "enter_max_floor");
}

// Lacking diamonds still gives a price, since the climb itself is possible and only the payment is
// short. After any other refusal there is nothing to buy, hence no price.
std::optional<int64_t> ClimbPrice(const CGameUser& user) {
    const BabelError error = BabelSystem()->CheckFastFight(user);
    if (error != kBabelOk && error != kBabelLacksDiamonds) return std::nullopt;
    return CGsBabelMgr::FastPrice(user);
}

SRival DescribeEnemies(const CBabelHeroInfo& climb) {
    SRival rival;
    rival.picture = climb.enemyPicture;
    rival.level = climb.enemyLevel;
    rival.name = climb.enemyName;
    rival.aside = FormatText("(%d/%d)", climb.floor, LastFloor());
    for (int place = 0; place < kLineUpSize; ++place) {
        const CGameNpc* enemy = climb.enemies[place].Get();
        // Empty places are skipped, but the state is read by the same place number as the enemy.
        // With places 0 and 2 taken, the second fighter still gets state 2.
        if (enemy) rival.fighters.push_back({CStarLvHead::CreateHead(*enemy, false), climb.enemyStates[place]});
    }
    rival.onFight = [] { ChooseLineUp({kLineUpTower}); };
    return rival;
}

bool CGameBabelBackUI::init() {
    LoadPlist({"res/plist/babel.plist", "res/plist/babel_heights.plist"});
    if (!GetUser() || !BabelSystem()) return false;
    scaleToWinSize(Put<Sprite>(At(Middle()), "tower_heights.png"));
    if (!LoadLayout("res/babel_back.ExportJson")) return false;
    SetReturn("button_18.png");
    ReturnBreathingLight();

    // The floors fill the height of any screen, and the bar is at its lower edge.
    const float margin = (Height() - Root()->Height()) / 2;
    // The layout is taken to be centred, so half of the spare height lies below it. On a screen
    // 1136 high with a layout of 960 the margin is 88: the list moves down by 88 and grows by 176,
    // and the bar moves down by 88.
    auto& floors = Get<ScrollView>(kFloors);
    floors.SetPosition(floors.Position() - Vec2{0, margin});
    floors.SetSize({floors.Width(), floors.Height() + 2 * margin});
    Get(kBar).SetY(Get(kBar).Position().y - margin);

    OnTap(kRules, [this] { ShowDescription(this, "UI_BABEL_BUTTON_DESCINFO"); });
    OnTap(kShop, [] { ShowShop(kTowerShop); });
    OnTap(kReset, [this] { TouchEvent_Button_Reset(); });
    OnTap(kClimb, [this] { TouchEvent_Button_Fast(); });
    ResetFloor();
    if (FamilyMgrSystem()) FamilyMgrSystem()->Send_OpenFamily();  // whose heroes can be hired
    return HasAllWidgets();
}

void CGameBabelBackUI::onEnter() {
    CGameBaseLayer::onEnter();
    // Sets m_floor for the first time; init has already filled the list that is scrolled here.
    JumpToFloor();
}

// The player may be looking at other floors, and stays there unless the current floor has changed.
void CGameBabelBackUI::ShowClimb() {
    ResetFloor();
    if (GetUser() && GetUser()->GetBabel().floor != m_floor) JumpToFloor();
}

// Rebuilds the visible floors from nothing and leaves the scrolling to the caller. Without a user
// the old content stays.
void CGameBabelBackUI::ResetFloor() {
    const CGameUser* user = GetUser();
    if (!user) return;
    ShowResetsLeft();

    const int current = user->GetBabel().floor;
    // Keeps the current floor in the middle where possible. With 100 floors, floor 50 shows 48 to
    // 52, floor 1 shows 1 to 5, and floor 99 shows 96 to 100. In a tower of fewer than five floors
    // the start is 1 and the loop stops at the last floor.
    const int first = std::max(std::min(current - 2, LastFloor() - kShownFloors + 1), 1);
    std::vector<BabelFloorInfo*> shown;
    float height = 0;
    auto& view = Get<ScrollView>(kFloors);
    view.RemoveChildren();
    for (int floor = first; floor < first + kShownFloors && floor <= LastFloor(); ++floor) {
        // The lower one is in front: its ceiling covers the joint.
        shown.push_back(&view.Put<BabelFloorInfo>(
            At(view.Width() / 2, height).Z(-floor), floor, [this, floor] { TouchEvent_Button_Enemy(floor); },
            [this] { TouchEvent_Button_Chest(); }));
        shown.back()->SetChest(*user);
        // Neighbours overlap by one unit, so no gap can show between them. Floors 200 high start
        // at 0, 199 and 398, and the content ends at the top of the last one.
        height += shown.back()->Height() - 1;
        if (floor == current && !user->GetBabel().IsFinishFloor()) shown.back()->PointAtDoor();
    }
    view.SetContentSize({view.Width(), height});
}

void CGameBabelBackUI::ShowResetsLeft() {
    const CGameUser* user = GetUser();
    // The difference is held at zero: 3 resets used out of 2 allowed show 0, not -1.
    if (user) SetText(kResetsLeft, std::to_string(std::max(user->GetMaxBabelResetNum() - user->tower.resets, 0)));
}

// Scrolls to the current floor and remembers it, so that ShowClimb can tell a new floor from a
// mere refresh. The list must already hold the floors around it, which is why ResetFloor runs
// first.
void CGameBabelBackUI::JumpToFloor() {
    if (!GetUser()) return;
    constexpr float kSeconds = 0.5f;
    const int floor = m_floor = GetUser()->GetBabel().floor;
    // The lowest shown floor lies at 100 percent, and a step is worth 20. Out of 100 floors, floor
    // 1 gives step 0 and 100 percent, floor 2 gives 80, floors 3 to 98 give 60, and the last two
    // give step 5, which is 0 percent, the top.
    const int step = floor <= 2 ? std::max(floor - 1, 0) : floor < LastFloor() - 1 ? 2 : kShownFloors;
    Get<ScrollView>(kFloors).ScrollToPercent(100 - 20.f * static_cast<float>(step), kSeconds);
}

void CGameBabelBackUI::ShowReward(const STowerClimb& gain) {
    if (auto* popup = Add(create<CGameBabelGetRewardUI>(), kInFront)) popup->SetReward(gain);
}

void CGameBabelBackUI::TouchEvent_Button_Enemy(int floor) {
    if (!GetUser()) return;
    const CBabelHeroInfo& climb = GetUser()->GetBabel();
    // A tap counts only on the door of the current floor, and not once that floor is finished.
    if (floor == climb.floor && !climb.IsFinishFloor()) ShowRival(*this, DescribeEnemies(climb));
}

void CGameBabelBackUI::TouchEvent_Button_Chest() {
    if (!GetUser()) return;
    // Until the floor is done, the chest merely tells what it may contain.
    if (!GetUser()->tower.floorDone) {
        Add(create<CGameBabelRewardUI>(), kInFront);
        return;
    }
    BabelSystem()->Send_GetReward();
    // Redraws and scrolls at once from the user's data as it stands after the call, without
    // waiting for an event.
    ResetFloor();
    JumpToFloor();
}

void CGameBabelBackUI::TouchEvent_Button_Reset() {
    if (!GetUser()) return;
    // Relies on the success code being zero: any other value is explained to the player and ends
    // the attempt before the question is asked.
    if (const BabelError error = BabelSystem()->CheckReset(*GetUser())) return ShowError(error);
    Confirm(this, LanStringFind("UI_BABEL_RESET_NOTIFY"), [] {
        BabelSystem()->Send_GetReward();  // a chest that still waits would be lost
        BabelSystem()->Send_Reset();
    });
}

void CGameBabelBackUI::TouchEvent_Button_Fast() {
    const CGameUser* user = GetUser();
    if (!user) return;
    if (const BabelError error = BabelSystem()->CheckFastFight(*user)) return ShowError(error);
    // The dereference depends on the check above: FastPrice must hold a value whenever
    // CheckFastFight reports no error.
    const int price = *CGsBabelMgr::FastPrice(*user);
    const std::string question =
        FormatText(LanStringFind("UI_BABEL_FAST_NOTIFY"), CGsBabelMgr::CountFastFloors(*user), price);
    // ClimbPrice goes along with the price quoted in the question, so the price can be worked out
    // again from the user's current state.
    ConfirmSpending(this, question, {{ECoin::kDiamonds, price}, ClimbPrice, [] { BabelSystem()->Send_FastFight(); }});
}

// Errors that the player can do something about come first: lacking diamonds leads to an offer,
// and the limits on resets and climbs to a VIP text. The others are looked up in the table, with
// the best and the current floor as arguments for the text.
void CGameBabelBackUI::ShowError(BabelError error) {
    const CGameUser* user = GetUser();
    if (!user) return;
    if (error == kBabelLacksDiamonds) return OfferMore(Windows(), ECoin::kDiamonds);
    if (error == kBabelNoResetLeft) return ShowVipLimit(EVipThing::kTowerResets, EVipLimit::kUsedUp);
    if (error == kBabelNoClimbLeft) return ShowVipLimit(EVipThing::kFastClimbs, EVipLimit::kUsedUp);
    if (error == kBabelNoClimbs) return ShowVipLimit(EVipThing::kFastClimbs, EVipLimit::kNone);
    static const SError kErrors[] = {
        {kBabelUntouched, "UI_BABEL_RESET_NOTIFY1"},
        {kBabelNothingToClimb, "BABEL_NOT_MAX_LEVEL"},
    };
    ShowErrorOf(kErrors, error, user->tower.bestFloor, user->GetBabel().floor);
}

}  // namespace
