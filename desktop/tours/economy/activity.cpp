// The activities: the player claims what he has earned, and asks where he stands.

#include "client/ui/hud/value_bar.h"
#include "common/model/user/user.h"
#include "desktop/touring/tour.h"
#include "desktop/tours/economy/steps.h"

namespace desktop {
namespace {

const Target kActivities = Window(kFuncActivities);

}  // namespace

void TakePartInActivities(Tour& tour) {
    // Buying stamina counts for the market.
    tour.Tap(Screen().Kind<CValueBar>().Nth(2).At({0.1f, 0.5f}));
    tour.Tap("UI_GET_BP");
    tour.Expect("he has paid", [&] { return tour.User().stamina.purchases == 1; });
    tour.Tap("BUTTON_OK");

    tour.TapMenu(kFuncActivities);
    tour.Expect(kActivities.Text("Market Days"));
    tour.Picture("activities");
    tour.Tap(kActivities.Text("Market Days"));
    tour.Picture("market-days");
    const int money = tour.User().data.money;
    tour.Tap(kActivities.Text("UI_ACTIVITY_REWARD_3"));
    tour.Expect(Window(kFuncShowItem));
    tour.Picture("reward");
    tour.Tap("BUTTON_OK");
    tour.Expect(kActivities.Text("UI_ACTIVITY_REWARD_2"));
    tour.Expect("it is his", [&] { return tour.User().data.money > money; });
    tour.ExpectSameOnServers();

    tour.Tap(kActivities.Text("Champions' Week"));
    tour.Picture("ranking");
    tour.Tap(kActivities.Text("UI_ACTIVITY_TOP_6"));
    tour.Picture("ranking-asked");
    tour.Drag(kActivities.Text("UI_ACTIVITY_REWARD_1"), {0, 300});
    tour.Picture("ranking-rewards");
    tour.Tap(kActivities.Text("Welcome"));
    tour.Picture("news");
    tour.Tap(kActivities.Picture("button_23.png"));
    tour.ExpectNo(kActivities);
}

}  // namespace desktop
