// Hero bonds: the player raises one with soul stones, until it succeeds.

#include "common/data/group_table.h"
#include "common/model/item/bags.h"
#include "common/model/user/user.h"
#include "common/systems/group/group_system.h"
#include "desktop/touring/tour.h"
#include "desktop/tours/heroes/steps.h"

namespace desktop {
namespace {

// Raises one bond by repeated attempts until its level grows. RaiseAGroup opens and closes the
// windows, FillThePlaces lays stones down without spending them, and RaiseUntilItSucceeds reads
// the bond from the player's model to learn how each attempt ended.
constexpr uint16_t kFirstThree = 1;
constexpr uint32_t kKnightsStone = 3101;

const Target kGroups = Window(kFuncGroups);
const Target kRaising = Window(kFuncGroupUp);
const Target kAddStones = kRaising.Text("UI_GROUP_TIP_5");
const Target kRaise = kRaising.Text("UI_GROUP_RAISE");

// The bond must exist, since the result is followed untested.
const GroupUserInfo& Group(Tour& tour) {
    return *CGsGroupMgr::FindGroup(tour.User(), kFirstThree);
}

void FillThePlaces(Tour& tour) {
    const int stones = tour.User().GetBags().GetItemCount(kKnightsStone);
    for (size_t member = 0; member < 3; ++member) tour.Tap(kAddStones.Nth(member));
    tour.Picture("three-places");
    tour.Tap(kRaising.Tag(33));
    tour.Picture("one-taken-back");
    // Stones laid in the places still count as owned: with 30 before, 30 must remain.
    tour.Expect("no stone is spent yet", [&] { return tour.User().GetBags().GetItemCount(kKnightsStone) == stones; });
}

void RaiseUntilItSucceeds(Tour& tour) {
    const int level = Group(tour).level;
    while (Group(tour).level == level) {
        // Read anew for each attempt, because it is compared with the luck after this attempt
        // alone.
        const float luck = Group(tour).luck;
        tour.Tap(kRaise);
        // A success raises the level and a failure raises the luck. Waiting for the level alone
        // would stall at the first failure.
        tour.Expect("the attempt has ended", [&] { return Group(tour).level > level || Group(tour).luck > luck; });
        tour.ExpectSameOnServers();
        tour.Wait(400ms);
        tour.Glimpse(Group(tour).level > level ? "success" : "failure");
        tour.Wait(2s);
        // This also runs after a success, so the last picture is taken with the first place tapped
        // again.
        tour.Tap(kAddStones.Nth(0));
    }
    tour.Picture("next-level");
}

}  // namespace

void RaiseAGroup(Tour& tour) {
    tour.TapMenu(kFuncHeroes);
    tour.Tap(Window(kFuncHeroes).Tag(319));
    tour.Expect(kGroups.Text(Group(tour).row->description));
    tour.Picture("groups");
    tour.Hold(kGroups.Picture("head102.png"));
    tour.Picture("hero");
    // The finger must be lifted before the next tap.
    tour.Lift();
    tour.Tap(kGroups.Text("UI_GROUP_RAISE").Nth(0));
    tour.Picture("circle");

    FillThePlaces(tour);
    RaiseUntilItSucceeds(tour);
    tour.Tap(kRaising.Picture("button_23.png"));
    tour.ExpectNo(kRaising);
    tour.Picture("groups-after");
    tour.Tap(kGroups.Picture("button_23.png"));
    tour.Tap(Window(kFuncHeroes).Picture("button_18.png"));
}

}  // namespace desktop
