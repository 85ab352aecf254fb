// The activities: the player claims rewards, and looks at the ranking.

#include "common/model/user/user.h"
#include "desktop/touring/tour.h"
#include "desktop/tours/economy/steps.h"

namespace desktop {
namespace {

const Target kActivities = Window(kFuncActivities);
const Target kClaim = kActivities.Text("UI_ACTIVITY_REWARD_3");

}  // namespace

void TakePartInActivities(Tour& tour) {
    tour.TapMenu(kFuncActivities);
    tour.Expect(kActivities.Text("TOLD_EVENT_102"));
    tour.Picture("activities");

    // The player has bought enough diamonds for all of the fleet's rewards. The last one includes a hero.
    tour.Tap(kActivities.Text("TOLD_EVENT_102"));
    tour.Picture("treasure-fleet");
    const int money = tour.User().data.money;
    tour.Tap(kClaim.Nth(3));
    tour.Expect("UI_HERO_NEW");
    tour.Wait(6s);  // its button becomes active last
    tour.Picture("fleet-hero");
    tour.Tap("BUTTON_OK");
    tour.ExpectNo("UI_HERO_NEW");
    tour.Picture("fleet-reward");
    tour.Tap("BUTTON_OK");
    tour.Expect(kActivities.Text("UI_ACTIVITY_REWARD_2"));
    tour.Expect("it is his", [&] { return tour.User().data.money > money; });
    tour.Picture("fleet-claimed");
    tour.ExpectSameOnServers();

    tour.Tap(kActivities.Text("TOLD_EVENT_104"));
    tour.Picture("champions");
    tour.Tap(kActivities.Text("UI_ACTIVITY_TOP_6"));
    tour.Picture("ranking-asked");
    tour.Drag(kActivities.Text("UI_ACTIVITY_REWARD_1"), {0, 300});
    tour.Picture("champions-rewards");

    tour.DropConnection();
    tour.ExpectReconnect();
    tour.Tap(kActivities.Text("TOLD_EVENT_105"));
    tour.Picture("welcome");
    tour.Tap(kActivities.Picture("button_23.png"));
    tour.ExpectNo(kActivities);
}

}  // namespace desktop
