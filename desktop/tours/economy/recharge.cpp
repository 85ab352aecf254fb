// Gift codes, the offers that cost real money, and what the VIP levels bring.

#include "common/model/user/user.h"
#include "desktop/tours/economy/steps.h"
#include "desktop/touring/tour.h"
#include "engine/widgets/edit_box.h"

namespace desktop {
namespace {

const Target kCodes = Window(kFuncGiftCode);

void EnterCode(Tour& tour, const std::string& code) {
    tour.TapMenu(kFuncGiftCode);
    tour.Type(kCodes.Kind<engine::EditBox>(), code);
}

}  // namespace

void UseGiftCodes(Tour& tour) {
    tour.TapMenu(kFuncGiftCode);
    tour.Picture("gift-code");
    tour.Type(kCodes.Kind<engine::EditBox>(), "SCHOLAR");
    tour.Picture("gift-code-typed");
    tour.Tap(kCodes.Text("BUTTON_OK"));
    tour.Expect("the code's experience has made him grow", [&] { return tour.User().GetLevel() >= 12; });
    tour.Picture("gift-code-gift");
    tour.Tap("BUTTON_OK");
    tour.Picture("level-12");
    tour.Tap("BUTTON_OK");
    tour.ExpectSameOnServers();

    EnterCode(tour, "SCHOLAR");
    tour.Tap(kCodes.Text("BUTTON_OK"));
    tour.Expect("CARDTYPE_HAVE_GET");
    tour.Picture("gift-code-again");
    tour.Tap("BUTTON_OK");
}

}  // namespace desktop
