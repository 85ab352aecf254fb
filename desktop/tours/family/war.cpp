// The families' war: the claim in the week, the fights on Saturday, and what a mine yields.

#include "client/scene/battle/map_client.h"
#include "client/systems/family_mines_client.h"
#include "client/ui/framework/grid_list.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "desktop/touring/tour.h"
#include "desktop/tours/family/steps.h"

namespace desktop {
namespace {

// Follows one mine from the family's claim through the war to its defence. ClaimAMine has to come
// first and needs the player as leader; WinTheMine then jumps to Saturday, beats the guards one by
// one and returns a day later to find the mine in the family's hands. Each return to the game goes
// through OpenPanel, since the panel isn't open after the absence. Mine reads the shared state of
// the mines for the checks.
constexpr int kMine = 0;

const Target kHall = Window(kFuncMining);
const Target kDefenders = kHall.Kind<CGridList>();

// The mines share their button texts, so the tag of the mine narrows the search: index 0 gives tag
// 300, and index 2 would give 302.
Target OnMine(const char* button) {
    constexpr int kFirstMine = 300;
    return kHall.Tag(kFirstMine + kMine).Text(button);
}

const CFamilyMiningInfo& Mine() {
    return FamilyMines()->GetMines().mines[kMine];
}

// The player quits before the time is moved, so that it passes as an absence. The offer that
// greets him is declined, or it would stand before the hall.
void ReturnAfter(Tour& tour, std::chrono::seconds absence) {
    tour.Quit();
    tour.Skip(absence);
    tour.ComeBack();
    tour.Tap("BUTTON_CANCEL");  // the offer after such a long absence
}

void OpenPanel(Tour& tour) {
    constexpr int kNextPage = 22;
    // The panel can be reached from one page only, so the pages are turned until this button is
    // found.
    const Target button = kHall.Text("mining_back_family");  // on the hall's last page
    tour.TapBuilding(kFuncMining);
    tour.Wait(1s);  // the player's mines have arrived
    while (!button.Find()) tour.Tap(kHall.Tag(kNextPage));
    tour.Tap(button);
}

// The guard is an index from 0 into the list of defenders. The list must be open, and the call
// ends back in the hall. Only the first fight is pictured, the others being alike.
void BeatGuard(Tour& tour, int guard) {
    tour.Tap(kDefenders.Text("MNE_SHOUWEI_NAME").Nth(guard));
    if (guard == 0) tour.Picture("mine-guard");
    tour.Tap(Screen().Picture("rival_fight.png"));
    tour.Tap("Lineup_start");
    tour.Expect("the battle has begun", [] { return MapSystem()->GetCurMap(); });
    if (guard == 0) {
        tour.Wait(4s);
        tour.Glimpse("mine-battle");
    }
    tour.Expect(
        "the guards have fallen", [] { return MapSystem()->GetCurMap()->settled; }, 240s);
    // The result has to show the progress in the mine before the battle is left.
    tour.Expect("UI_MINING_FAMILY_JIN_DU");
    if (guard == 0) tour.Picture("mine-battle-won");
    tour.Tap("END_BUTTON_LEAVE");
    tour.Expect(kHall);
}

}  // namespace

void ClaimAMine(Tour& tour) {
    OpenPanel(tour);
    tour.Picture("family-mines");
    tour.Tap(OnMine("mining_family_one_5"));
    tour.Tap("BUTTON_OK");
    // The application is looked for under the family's own id, so another family's claim wouldn't
    // do.
    tour.Expect("the family has applied", [&] { return Mine().HaveSendApply(tour.User().family.id); });
    tour.Picture("mine-claimed");
    tour.Tap("UI_MINE_ROLE");
    tour.Tap(kHall.Picture("button_18.png"));
    tour.Expect(Screen().Text("UI_MINING_LIMIT_TIME"));
    tour.Picture("war-countdown");
}

void WinTheMine(Tour& tour) {
    // From Monday 12:00, 96 hours lead to Friday 12:00 and 20 more to Saturday 8:00; the minutes
    // make it 8:20.
    constexpr auto kUntilSaturday = 116h + 20min;  // from Monday noon
    constexpr int kGuards = 3;
    ReturnAfter(tour, kUntilSaturday);
    OpenPanel(tour);
    tour.Picture("family-war");
    // BeatGuard ends in the hall, so the attack on the mine is opened anew for each of the guards
    // 0, 1 and 2.
    for (int guard = 0; guard < kGuards; ++guard) {
        tour.Tap(OnMine("UI_MINE_ATTACK"));
        if (guard == 1) tour.Picture("one-guard-beaten");
        tour.Wait(31s);  // the player has to rest
        BeatGuard(tour, guard);
    }
    tour.Picture("mine-conquered");

    // The owner is checked only after another day away, when the war is over.
    ReturnAfter(tour, 24h);
    OpenPanel(tour);
    tour.Expect("the mine is the family's", [&] { return Mine().ownerId == tour.User().family.id; });
    tour.Tap("mining_family_back_16");
    tour.Picture("mine-yield");
    tour.Tap("BUTTON_OK");
    tour.Tap(OnMine("mining_family_one_5_1"));
    tour.Tap("UI_MINE_JOIN_DEFENCE");
    tour.Tap("Lineup_defend");
    // Exactly one team is expected, so nobody else may have joined the defence before.
    tour.Expect("his team defends the mine", [] { return Mine().defenders.size() == 1; });
    tour.Picture("mine-defended");
}

}  // namespace desktop
