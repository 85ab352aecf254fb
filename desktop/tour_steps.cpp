/*
 * Holds the script of a tour: a new player registers, gets an update, enters the city and buys
 * stamina. Each step pairs an act with a test for its arrival, and the act relies on the screen
 * that the step before it has left. What a later test must compare with, such as the city's
 * position or the stamina, is kept in the Trip that all steps share.
 */
#include "desktop/tour_steps.h"

#include "client/boot/launcher.h"
#include "client/boot/login/area_cell.h"
#include "client/boot/login/area_layer.h"
#include "client/boot/login/notice.h"
#include "client/boot/logo_scene.h"
#include "client/boot/plugins.h"
#include "client/core/game_client.h"
#include "client/scene/hub/main_city.h"
#include "client/ui/framework/tip_box.h"
#include "client/ui/framework/windows.h"
#include "client/ui/hud/info_block.h"
#include "client/ui/hud/value_bar.h"
#include "common/model/user/user.h"
#include "engine/host/screen.h"
#include "engine/services/files.h"
#include "engine/widgets/edit_box.h"
#include "localserver/zip_writer.h"

namespace desktop {
namespace {

using engine::EditBox;

// The same account can be registered on each tour, since the servers start with an empty data
// folder.
constexpr char kAccount[] = "traveller";
constexpr char kPassword[] = "sesame42";
constexpr char kNewVersion[] = "1.0.1";
constexpr char kNewFile[] = "tour.txt";
constexpr char kCloseNotice[] = "Announ_Label_24";
constexpr int kCardCross = 100;

template <class T>
bool Sees(Trip&) {
    const T* node = Tourist::Foremost<T>();
    return node && node->IsRunning();  // a new scene is on the screen only from the next frame
}

// The act of steps whose screen comes up by itself, so that only the arrival is awaited.
bool Nothing(Trip&) {
    return true;
}

// Looks twice in each round, a millisecond apart, because the launcher is a fleeting screen.
bool SitOutLogo(Trip& trip) {
    return trip.tourist.Await([&] {
        if (Sees<HelloWorld>(trip)) return true;
        trip.tourist.Pass(1);
        return Sees<HelloWorld>(trip);
    });
}

bool CloseNotice(Trip& trip) {
    return trip.tourist.TapText(kCloseNotice) && trip.tourist.Await([&] { return !Sees<CGameNotice>(trip); });
}

// The title's text alone is not enough: the notice, the login's edit boxes or the list of servers
// may be open as well, and the next tap would then meet them.
bool IsAtTitle(Trip& trip) {
    return Tourist::Shows("ENTER_GAME") && !Sees<CGameNotice>(trip) && !Sees<EditBox>(trip) &&
           !Sees<CGameAreaLayer>(trip);
}

// Enters the password once. The next step enters it a second time and so completes the
// registration.
bool FillRegistration(Trip& trip) {
    Tourist& tourist = trip.tourist;
    return tourist.TapText("UI_LOGIN_REGISTER") && tourist.Tap(Tourist::Foremost<EditBox>(2)) &&
           tourist.Enter(kAccount) && tourist.Enter(kPassword);
}

bool ChooseServer(Trip& trip) {
    return trip.tourist.Tap(Tourist::Foremost<CGameAreaCell>());
}

// The package has to be on offer before the tap, and && keeps that order. If the offer fails,
// nothing is tapped.
bool EnterWithUpdateWaiting(Trip& trip) {
    return trip.servers.OfferPackage(kNewVersion, localserver::MakeZip({{kNewFile, "Brought by an update."}})) &&
           trip.tourist.TapText("ENTER_GAME");
}

// Needs both signs of the update: the version text on the screen ends in 1.0.1, and the file from
// the package can be read. App() is tested first because the line uses what it points to.
bool HasRestartedUpdated(Trip&) {
    return App() && Tourist::Shows(App()->Config().user["tip"]["version"].value + kNewVersion) &&
           engine::ReadFile(kNewFile);
}

// With plugins open there is no login button to tap, so closing the notice is enough.
bool LogInAgain(Trip& trip) {
    return CloseNotice(trip) && (g_bOpenPlugins || trip.tourist.TapText("UI_LOGIN_LOGIN"));
}

bool ScrollCity(Trip& trip) {
    // Noted before the drag, for the step has arrived only when the position is smaller than this.
    trip.cityPosition = MainCity()->GetParNodePos();
    return trip.tourist.Drag(-300);
}

// Its level is far off, so it answers with a tip.
bool TapMine(Trip& trip) {
    constexpr float kLongestDrag = 300;
    // Drags the city until the mine is less than 300 from the middle of the screen. With the
    // middle at 568 and the mine at 1500 the way is -932. If the city follows each drag fully,
    // three drags of -300 leave -32, and the loop ends. copysign gives the drag the direction of
    // the way, and the limit of ten ends the loop when the city can scroll no further.
    const engine::Node* mine = MainCity()->FindBuilding(kFuncMining);
    for (int drags = 0; mine && drags < 10; ++drags) {
        const float way = engine::ScreenMiddle().x - mine->ToWorld(mine->Middle()).x;
        if (std::abs(way) < kLongestDrag) break;
        trip.tourist.Drag(std::copysign(kLongestDrag, way));
    }
    return trip.tourist.Tap(mine);
}

// The tip from the step before has to be closed first, or it would still lie over the city.
bool OpenCard(Trip& trip) {
    return trip.tourist.TapText("BUTTON_OK") && trip.tourist.Tap(Tourist::Foremost<CInfoBlock>());
}

// Picks the bar with the largest x on the screen and taps the first sprite shown within it.
// Without any bar the step fails and the tour reports where it is stuck.
bool TapStaminaPlus(Trip& trip) {
    CValueBar* rightmost = nullptr;
    for (CValueBar* bar : ShownNodes<CValueBar>()) {
        if (!rightmost || bar->ToWorld({}).x > rightmost->ToWorld({}).x) rightmost = bar;
    }
    return rightmost && trip.tourist.Tap(ShownNodes<engine::Sprite>(*rightmost).front());
}

// The servers rest, or their reply would be there before the mask is seen.
bool BuyStamina(Trip& trip) {
    // Remembered before the purchase, as the last step compares the new amount with it.
    trip.stamina = GetUser()->stamina.points;
    trip.servers.SetPaused(true);
    return trip.tourist.TapText("UI_GET_BP");
}

// True from the request until its reply has been handled. While the servers are paused this lasts,
// which gives time for the picture of the mask.
bool AwaitsReply(Trip&) {
    return !App()->Link().AwaitedReplies().IsEmpty();
}

// Has to follow the purchase, since the servers answer nothing until they go on.
bool LetServersReply(Trip& trip) {
    trip.servers.SetPaused(false);
    return true;
}

// An empty list of replies alone would not show that the purchase succeeded, so the stamina must
// also have risen above the noted amount.
bool HasMoreStamina(Trip& trip) {
    return !AwaitsReply(trip) && GetUser()->stamina.points > trip.stamina;
}

// clang-format off
const std::vector<TourStep> kSteps = {
    {"logo", TourStep::kPlain, Nothing, Sees<CWellcome>},
    {"launcher", TourStep::kFleeting, SitOutLogo, Sees<HelloWorld>},
    {"notice", TourStep::kPlain, Nothing, Sees<CGameNotice>},
    {"login", TourStep::kPlain, CloseNotice, [](Trip& trip) { return g_bOpenPlugins || Sees<EditBox>(trip); }},
    {"registration", TourStep::kOwnAccount, FillRegistration, Sees<EditBox>},
    {"title", TourStep::kOwnAccount, [](Trip& trip) { return trip.tourist.Enter(kPassword); }, IsAtTitle},
    {"servers", TourStep::kPlain, [](Trip& trip) { return trip.tourist.TapText("UI_SELECT_AREA"); }, Sees<CGameAreaLayer>},
    {"server-chosen", TourStep::kPlain, ChooseServer, IsAtTitle},
    {"updated", TourStep::kPlain, EnterWithUpdateWaiting, HasRestartedUpdated},
    {"logged-in-again", TourStep::kPlain, LogInAgain, IsAtTitle},
    {"role", TourStep::kPlain, [](Trip& trip) { return trip.tourist.TapText("ENTER_GAME"); },
        [](Trip&) { return Tourist::Shows("UI_CREATE_NAME_OK"); }},
    {"hub", TourStep::kEndsStart, [](Trip& trip) { return trip.tourist.TapText("UI_CREATE_NAME_OK"); },
        [](Trip&) { return MainCity() != nullptr; }},
    {"city-scrolled", TourStep::kPlain, ScrollCity,
        [](Trip& trip) { return MainCity()->GetParNodePos() < trip.cityPosition; }},
    {"building", TourStep::kPlain, TapMine, Sees<CGameTipBox>},
    {"card", TourStep::kPlain, OpenCard, [](Trip&) { return FindWindow(kFuncUserInfo) != nullptr; }},
    {"card-closed", TourStep::kPlain,
        [](Trip& trip) { return trip.tourist.Tap(FindWindow(kFuncUserInfo)->Find(kCardCross)); },
        [](Trip&) { return !FindWindow(kFuncUserInfo); }},
    {"stamina-offer", TourStep::kPlain, TapStaminaPlus, [](Trip&) { return Tourist::Shows("UI_GET_BP"); }},
    {"stamina-mask", TourStep::kPlain, BuyStamina, AwaitsReply},
    {"stamina-bought", TourStep::kPlain, LetServersReply, HasMoreStamina},
};
// clang-format on

}  // namespace

// The order of the table is part of the script. A step that is moved or added must leave the
// screen that the next act expects, and it also shifts the numbers in the names of all pictures
// after it.
const std::vector<TourStep>& TourSteps() {
    return kSteps;
}

}  // namespace desktop
