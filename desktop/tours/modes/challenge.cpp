// The time-limited challenge: the first target is beaten, and the second waits.

#include "client/scene/battle/map_client.h"
#include "common/model/user/user.h"
#include "desktop/touring/tour.h"
#include "desktop/tours/modes/steps.h"
#include "engine/widgets/widget.h"

namespace desktop {
namespace {

// Targets like this one are built before any scene exists, so they only describe what to look for,
// and the lookup happens when a step uses them.
const Target kChallenge = Window(kFuncChallenge);
const Target kSpoil = kChallenge.Tag(30);

}  // namespace

// Ends with the leave button showing but not yet tapped, so that the caller can take a picture of
// the result and must then tap it.
void FightOnStage(Tour& tour) {
    tour.Tap(Window(kFuncLineUp).Text("Lineup_start"));
    // Looked up afresh at each check, since the map may be missing at first and a stored pointer
    // would stay null.
    const auto fight = [] { return MapSystem() ? MapSystem()->GetCurMap() : nullptr; };
    tour.Expect("the battle has begun", [fight] { return fight() && !fight()->settled; });
    tour.Expect(
        "the fight is over", [fight] { return fight() && fight()->settled; }, 240s);
    tour.Expect("END_BUTTON_LEAVE");
}

void TakeTheChallenge(Tour& tour) {
    tour.TapBuilding(kFuncChallenge);
    tour.Expect(kChallenge);
    tour.Picture("challenge");
    tour.Hold(kSpoil);
    tour.Picture("challenge-spoil");
    tour.Lift();

    tour.Tap(kChallenge.Text("KUSO_FIGHT"));
    FightOnStage(tour);
    tour.Picture("challenge-won");
    // Targets count from 0, so this asks for the first one.
    tour.Expect("the first target is beaten", [&] { return tour.User().IsKUSOFinished(0); });
    tour.Tap("END_BUTTON_LEAVE");

    tour.TapBuilding(kFuncChallenge);
    tour.Picture("challenge-second-target");
    tour.Tap(kChallenge.Picture("button_23.png"));
    tour.ExpectNo(kChallenge);
    tour.ExpectSameOnServers();
}

}  // namespace desktop
