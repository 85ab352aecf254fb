// The wishing pond: a shell and its find, a reset to the first one, and another reset for diamonds.

#include "common/model/user/user.h"
#include "common/systems/pond/pond_system.h"
#include "common/systems/pond/user_pond.h"
#include "desktop/touring/tour.h"
#include "desktop/tours/modes/steps.h"

namespace desktop {

void OpenTheShells(Tour& tour) {
    tour.TapBuilding(kFuncPond);
    tour.Expect(Window(kFuncPond));
    tour.Picture("pond");

    const auto pond = [&tour]() -> CUserPond& { return tour.User().GetPond(); };
    const auto open = [&] {
        const int opened = pond().dayCount;
        tour.Tap(Window(kFuncPond).Text("UI_POND_OPEN"));
        tour.Expect("a shell has been opened", [&] { return pond().dayCount > opened; });
        tour.Wait(1s);  // the find flies into the list
    };
    while (pond().shellIndex < 4) open();
    tour.Picture("pond-finds");

    while (CGsPondMgr::ResetsLeft(tour.User()) > 0) {
        while (pond().shellIndex == 1) open();
        tour.Tap(Window(kFuncPond).Picture("font_235.png"));
        tour.Expect("the first shell is next again", [&] { return pond().shellIndex == 1; });
    }
    tour.Picture("pond-reset");
    tour.Tap(Window(kFuncPond).Picture("font_234.png"));
    tour.Expect("he has bought another reset", [&] { return CGsPondMgr::ResetsLeft(tour.User()) == 1; });
    tour.Picture("pond-reset-bought");
    tour.ExpectSameOnServers();
    tour.Tap(Window(kFuncPond).Picture("button_18.png"));
}

}  // namespace desktop
