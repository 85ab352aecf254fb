// The gifts for coming: the calendar and the seven days, and the experience of an absence.

#include "client/ui/framework/grid_list.h"
#include "common/model/user/user.h"
#include "desktop/touring/tour.h"
#include "desktop/tours/economy/steps.h"

namespace desktop {
namespace {

const Target kCalendar = Window(kFuncSignIn);
const Target kDays = kCalendar.Kind<CGridList>();

void SignIn(Tour& tour) {
    tour.TapMenu(kFuncSignIn);
    tour.Picture("calendar");
    tour.Tap(kDays);
    tour.Expect("he has signed in", [&] { return tour.User().signIn.monthCount == 1; });
    tour.Picture("signed-in");
    tour.Tap("UI_REGISTER_TEXT_GET");
    tour.Picture("calendar-signed");
    tour.Tap(kCalendar.Text("UI_REGISTER_RULES"));
    tour.Picture("calendar-rules");
    tour.Tap(kCalendar.Text("UI_REGISTER_TEXT_MONTH"));  // a tap anywhere closes them
    tour.Tap(kCalendar.Tag(20));
    tour.ExpectNo(kCalendar);
    tour.ExpectSameOnServers();
}

}  // namespace

void TakeTheFirstGifts(Tour& tour) {
    SignIn(tour);
}

}  // namespace desktop
