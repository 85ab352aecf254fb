// The ladder: the player looks at a rival's team, sets a defence, and wins a rank from somebody who wants it back.

#include "client/scene/battle/map_client.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/systems/pve_orvik/top_info.h"
#include "desktop/touring/tour.h"
#include "desktop/tours/arenas/steps.h"

namespace desktop {
namespace {

const Target kLadder = Window(kFuncPveOrvik);
const Target kLineUp = Window(kFuncLineUp);
const Target kLowest = kLadder.Tag(103);  // among the three opponents

// Gives 0 while no ranking is known. A smaller number is a better place, so Fight needs a known
// rank at its start: no later rank could be below 0.
int Rank(Tour& tour) {
    return tour.User().pveOrvik.ranking ? tour.User().pveOrvik.ranking->rank : 0;
}

// Opens the ladder and leaves it open for Fight. The defence is set here, before the beaten rival
// has a reason to strike back.
void LookAround(Tour& tour) {
    tour.TapBuilding(kFuncPveOrvik);
    tour.Expect(kLadder.Text("pve_orvik_title"));
    tour.Picture("ladder");
    // The rival's team is looked at while the finger is down, so the picture has to come before
    // Lift.
    tour.Hold(kLowest.Tag(141));
    tour.Picture("ladder-team");
    tour.Lift();
    tour.Tap(kLadder.Text("pve_orvik_search"));
    tour.Picture("ladder-others");

    tour.Tap(kLadder.Text("pve_orvik_set_defence"));
    tour.Tap(kLineUp.Tag(101));
    tour.Picture("ladder-defence");
    tour.Tap(kLineUp.Text("pve_orvik_defend"));
    tour.ExpectNo(kLineUp);
}

void Fight(Tour& tour) {
    // Kept from before the fight to compare with afterwards: a change from 500 to 480 counts as a
    // climb, because 480 is smaller.
    const int rank = Rank(tour);
    tour.Tap(kLowest.Text("pve_orvik_fight"));
    tour.Picture("ladder-line-up");
    tour.Tap(kLineUp.Text("Lineup_start"));
    tour.Expect("the fight has begun", [] { return MapSystem()->GetCurMap() != nullptr; });
    tour.Wait(5s);
    tour.Glimpse("ladder-fight");
    // The limit covers the rest of the fight. The notice of a new best rank comes before the
    // result and has to be confirmed first.
    tour.Expect("pve_orvik_up_title", 150s);
    tour.Picture("ladder-new-best");
    tour.Tap("BUTTON_OK");
    tour.Expect("END_RANK");
    tour.Picture("ladder-won");
    tour.Tap("END_BUTTON_LEAVE");
    tour.Expect(kLadder.Text("pve_orvik_title"));
    // Reads the rank afresh at each test, so the new place may arrive some time after the ladder
    // is back.
    tour.Expect("he has won the place", [&] { return Rank(tour) < rank; });
    tour.Picture("ladder-climbed");
    tour.ExpectSameOnServers();
}

void ReadAbout(Tour& tour) {
    tour.Tap(kLadder.Text("pve_orvik_cool"));
    // The button disappears once the pause between fights has been lifted, which shows that the
    // tap has worked.
    tour.ExpectNo(kLadder.Text("pve_orvik_cool"));
    tour.Tap(kLadder.Text("pve_orvik_ranking"));
    tour.Picture("ladder-ranking");
    tour.Hold(kLadder.Text("pve_orvik_xiangqing").Nth(0));
    tour.Picture("ladder-champion");
    tour.Lift();
    tour.Tap(kLadder.Picture("button_23.png"));
    tour.Tap(kLadder.Text("pve_orvik_rules"));
    tour.Picture("ladder-rules");
    tour.Tap(kLadder.Picture("button_23.png"));

    tour.Skip(61s);
    tour.Wait(95s);  // the beaten opponent has come back, and nobody watches
    tour.Tap(kLadder.Text("pve_orvik_records"));
    // Two reports are the player's own victory and the rival's return attack. The number is
    // compared exactly, so another fight added earlier in the tour would have to be counted here
    // too.
    tour.Expect("he has been attacked", [&] { return tour.User().pveOrvik.ranking->fights.size() == 2; });
    tour.Picture("ladder-reports");
    tour.Tap(kLadder.Picture("button_23.png"));
    tour.Tap(kLadder.Picture("button_18.png"));
    tour.ExpectNo(kLadder);
}

}  // namespace

// The three parts share one open ladder: LookAround opens it, Fight returns to it, and ReadAbout
// closes it. Their order can't be changed.
void ClimbTheLadder(Tour& tour) {
    LookAround(tour);
    Fight(tour);
    ReadAbout(tour);
}

void VisitTheLaddersShop(Tour& tour) {
    tour.TapBuilding(kFuncPveOrvik);
    tour.Tap(kLadder.Text("pve_orvik_shop"));
    tour.Expect(Window(kFuncPveOrvikShop));
    // The offer to sell does not come in every run, so it is looked for once instead of being
    // expected. This second gives it time to appear before that single look.
    tour.Wait(1s);
    if (Screen().Text("UI_ITEM_SELL").Find()) tour.Tap("UI_ITEM_SELL");
    tour.Picture("ladder-shop");
    tour.Tap(Window(kFuncPveOrvikShop).Picture("button_18.png"));
    tour.Tap(kLadder.Picture("button_18.png"));
    tour.ExpectNo(kLadder);
    tour.ExpectSameOnServers();
}

}  // namespace desktop
