// A new player's way from the logo into the city, with an update on the way.

#include <cstdio>

#include "client/boot/launcher.h"
#include "client/boot/logo_scene.h"
#include "client/core/game_client.h"
#include "client/scene/hub/main_city.h"
#include "client/stages/start/area_cell.h"
#include "client/stages/start/area_layer.h"
#include "client/stages/start/notice.h"
#include "client/ui/framework/shown_texts.h"
#include "client/ui/framework/tip_box.h"
#include "desktop/touring/tour.h"
#include "engine/services/files.h"
#include "engine/widgets/edit_box.h"
#include "localserver/zip_writer.h"

namespace desktop {
namespace {

// Tapped twice in this tour, as the notice appears at the launch and again after the update.
constexpr char kCloseNotice[] = "Announ_Label_24";

// Follows the scenes from the logo through the launcher to the notice, and closes the notice so
// that the login can be reached.
void Launch(Tour& tour) {
    tour.Start();
    tour.Expect(Screen().Kind<CWellcome>());
    tour.Picture("logo");
    tour.Expect(Screen().Kind<HelloWorld>());
    tour.Glimpse("launcher");
    tour.Expect(Screen().Kind<CGameNotice>());
    tour.Picture("notice");
    tour.Tap(kCloseNotice);
}

void Register(Tour& tour) {
    // Described before the form is open, and searched for only when a box is typed into. Box 0
    // takes the name, and boxes 1 and 2 take the same password.
    const Target boxes = Screen().Kind<CGameBaseLayer>().Kind<CGameBaseLayer>().Kind<engine::EditBox>();
    tour.Expect("UI_LOGIN_LOGIN");
    tour.Picture("login");
    tour.Tap("UI_LOGIN_REGISTER");
    tour.Type(boxes.Nth(0), "traveller");
    tour.Type(boxes.Nth(1), "sesame42");
    tour.Type(boxes.Nth(2), "sesame42");
    tour.Picture("registration");
    // Enter sends the form, and the login text's disappearance shows that the account was
    // accepted.
    tour.PressEnter();
    tour.ExpectNo("UI_LOGIN_LOGIN");
}

void ChooseServer(Tour& tour) {
    tour.Expect("ENTER_GAME");
    tour.Picture("title");
    tour.Tap("UI_SELECT_AREA");
    tour.Expect(Screen().Kind<CGameAreaLayer>());
    tour.Picture("servers");
    tour.Tap(Screen().Kind<CGameAreaCell>().With("Thistledown"));
    tour.ExpectNo(Screen().Kind<CGameAreaLayer>());
    // The list of servers has gone by now, so the name can only be found on the title itself,
    // which proves that the choice was taken over.
    tour.Expect("Thistledown");
    tour.Picture("server-chosen");
}

// Offers a package, enters the game to fetch it, and logs in again afterwards. ChooseServer must
// have run before, since this starts from its title screen.
void Update(Tour& tour) {
    // The version label is put together as the game shows it, from its configured text and the new
    // number.
    const std::string version = App()->Config().user["tip"]["version"].value + "1.0.1";
    // The package has to be on offer before ENTER_GAME is tapped, because that tap sets off the
    // update.
    tour.Servers().OfferPackage("1.0.1", localserver::MakeZip({{"tour.txt", "Brought by an update."}}));
    tour.Tap("ENTER_GAME");
    tour.Expect(version);
    // A new version label alone wouldn't prove that the package was unpacked, so its file is read
    // as well.
    tour.Expect("the update has brought its file", [] { return engine::ReadFile("tour.txt").has_value(); });
    tour.Picture("updated");

    tour.Tap(kCloseNotice);
    if (!tour.LogsInByChannel()) tour.Tap("UI_LOGIN_LOGIN");
    tour.ExpectNo("UI_LOGIN_LOGIN");
    tour.Picture("logged-in-again");
}

// The name that the game suggests is accepted as it is; nothing is typed here.
void EnterCity(Tour& tour) {
    tour.Tap("ENTER_GAME");
    tour.Expect("UI_CREATE_NAME_OK");
    tour.Picture("role");
    tour.Tap("UI_CREATE_NAME_OK");
    tour.Expect(Screen().Kind<CGameMainCity>());
    std::printf("From the start to the hub: %.2f s, without the pictures.\n", tour.RealTime().count());
    tour.Picture("hub");
}

void LookAround(Tour& tour) {
    // Taken before the drag. A drag to the left makes the position smaller, and the check compares
    // with this value.
    const float position = MainCity()->GetParNodePos();
    tour.Drag(Screen(), {-300, 0});
    tour.Expect("the city has moved", [=] { return MainCity()->GetParNodePos() < position; });
    tour.Picture("city-scrolled");

    tour.TapBuilding(kFuncMining);  // its level is far off
    tour.Expect(Screen().Kind<CGameTipBox>());
    tour.Picture("building");
    tour.Tap("BUTTON_OK");
    tour.ExpectNo(Screen().Kind<CGameTipBox>());
}

// The question is the phone's own dialog, which lies over the scene.
void ThinkOfLeaving(Tour& tour) {
    const auto isAsked = [] { return FindShownText(*engine::NotificationNode(), LanStringFind("MSG_UI_EXIT_APP")); };
    tour.PressBack();
    tour.Expect("he is asked whether to leave", isAsked);
    tour.Picture("leave");
    // The second press must only close the question. The city is expected afterwards, to show that
    // the game hasn't been left.
    tour.PressBack();
    tour.Expect("the question has gone", std::not_fn(isAsked));
    tour.Expect(Screen().Kind<CGameMainCity>());
}

// Each step starts on the screen where the one before it ended. When a channel does the login,
// there is no account to register, and the question about leaving is skipped too.
void Play(Tour& tour) {
    Launch(tour);
    if (!tour.LogsInByChannel()) Register(tour);
    ChooseServer(tour);
    Update(tour);
    EnterCity(tour);
    LookAround(tour);
    if (!tour.LogsInByChannel()) ThinkOfLeaving(tour);
}

// Nothing else refers to this object; its constructor makes the tour known under its name before
// main begins.
const RegisterTour registration("start", Play);

}  // namespace
}  // namespace desktop
