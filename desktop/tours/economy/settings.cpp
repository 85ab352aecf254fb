// The settings, where the language changes and nothing of the player's is lost.

#include "client/core/fonts.h"
#include "client/core/game_client.h"
#include "client/ui/hud/info_block.h"
#include "common/data/notification_table.h"
#include "common/model/user/user.h"
#include "desktop/touring/tour.h"
#include "desktop/tours/economy/steps.h"

namespace desktop {
namespace {

// Turns the music off, changes one notification, and switches the language there and back. Each
// switch restarts the client, so the settings are opened again in between, and what was set before
// must survive both restarts.
const Target kSettings = Window(kFuncSettings);

void OpenSettings(Tour& tour) {
    tour.Tap(Screen().Kind<CInfoBlock>());
    tour.Tap(Window(kFuncUserInfo).Text("UserInfo_Label_13"));
    tour.Expect(kSettings);
}

// The client restarts and logs in again by itself.
void SwitchLanguage(Tour& tour) {
    const uint16_t before = GetFontID();
    const int diamonds = tour.User().data.diamonds;
    // The button carries the names of both languages joined by a slash, so the same text finds it
    // before either switch.
    tour.Tap(kSettings.Text(GetFontInfo(1)->name + " / " + GetFontInfo(2)->name));
    tour.Expect("the game speaks another language", [before] { return GetFontID() != before; });
    // His name on the city screen shows that he is logged in again. Only then do his diamonds mean
    // anything.
    tour.Expect(Screen().Kind<CInfoBlock>().With(tour.User().name));
    tour.Expect("his diamonds are as they were", [&] { return tour.User().data.diamonds == diamonds; });
    tour.ExpectSameOnServers();
}

}  // namespace

void ChangeTheSettings(Tour& tour) {
    OpenSettings(tour);
    tour.Picture("settings");
    tour.Tap(kSettings.Picture("soundon.png").Nth(0));
    tour.Expect("the music is off", [] { return !App()->Sound().IsPlayBackMusic(); });
    tour.Tap(kSettings.Text(ResGetAllMessageSend()[0]->show));
    tour.Picture("settings-changed");

    SwitchLanguage(tour);
    OpenSettings(tour);
    tour.Picture("other-language");
    SwitchLanguage(tour);
    // Checked after two restarts, so the choice must have been stored and not just held in memory.
    tour.Expect("the music is still off", [] { return !App()->Sound().IsPlayBackMusic(); });
}

}  // namespace desktop
