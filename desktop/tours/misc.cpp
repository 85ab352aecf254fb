// The player's profile, portrait and name, and the purchase of stamina.

#include "client/ui/framework/grid_list.h"
#include "client/ui/hud/info_block.h"
#include "client/ui/hud/value_bar.h"
#include "common/model/user/user.h"
#include "desktop/touring/tour.h"
#include "engine/widgets/edit_box.h"

namespace desktop {
namespace {

// Plays a new player who changes his portrait, buys stamina on two days and takes a new name, then
// restarts the servers to see what was kept, and at last begins again as a veteran. FindAllKept
// expects the portrait from ChangePortrait and the name from Rename, so both must come before it.
// Conditions on the model tell when a change has arrived, and ExpectSameOnServers compares it with
// the servers.
const Target kProfile = Window(kFuncUserInfo);
const Target kHeads = Window(kFuncChangeHead);
// Counted from 0, so this is the third bar.
const Target kStaminaBar = Screen().Kind<CValueBar>().Nth(2);
// The place is a share of the bar's size: on a bar of 200 x 40 it is the point 20, 20.
const Target kStaminaPlus = kStaminaBar.At({0.1f, 0.5f});

void ChangePortrait(Tour& tour) {
    tour.Tap(Screen().Kind<CInfoBlock>());
    tour.Expect(kProfile.Text(tour.User().name));
    tour.Picture("profile");

    tour.Tap(kProfile.Text("UserInfo_babel_16"));
    tour.Tap(kHeads.Text("UI_HEAD_TAB_SPECIAL"));
    // A locked portrait must answer with its condition instead of being put on.
    tour.Tap(kHeads.Text("HEAD_NOT_OPEN").Nth(0));
    tour.Expect("table_head_level_10");
    tour.Picture("portrait-locked");

    tour.Tap(kHeads.Text("UI_HEAD_TAB_HEROES"));
    tour.Picture("portraits");
    tour.Tap(kHeads.Picture("head102.png"));
    // The block in the city changes while the window is still open; the profile beneath is checked
    // once the window is gone.
    tour.Expect(Screen().Kind<CInfoBlock>().Picture("head102.png"));
    tour.Tap(kHeads.Picture("button_23.png"));
    tour.Expect(kProfile.Picture("head102.png"));
    tour.Picture("portrait-changed");
    tour.Tap(kProfile.Picture("button_23.png"));
    tour.ExpectNo(kProfile);
}

void BuyStamina(Tour& tour) {
    tour.Hold(kStaminaBar);
    tour.Picture("stamina-tip");
    tour.Lift();

    tour.Tap(kStaminaPlus);
    tour.Expect("UI_SHORTCUT_BUY_BP");
    tour.Picture("stamina-offer");

    const int stamina = tour.User().stamina.points;
    // Keeps the answer back so that the mask can be pictured.
    tour.LetServersRest(true);
    tour.Tap("UI_GET_BP");
    tour.Picture("stamina-mask");
    tour.LetServersRest(false);
    tour.Expect("he has more stamina", [&] { return tour.User().stamina.points > stamina; });
    tour.ExpectSameOnServers();
    tour.Picture("stamina-bought");
    tour.Tap("BUTTON_OK");
}

void BuyAgainNextDay(Tour& tour) {
    // A whole day passes midnight at whatever hour the tour runs. The purchase in BuyStamina gives
    // the counter something to forget.
    tour.Skip(24h);
    tour.Expect("the day's purchases are forgotten", [&] { return tour.User().stamina.purchases == 0; });
    tour.Tap(kStaminaPlus);
    tour.Expect("UI_SHORTCUT_BUY_BP");
    tour.Picture("next-day");

    // The offer is open when the connection drops, and its button must still work afterwards.
    tour.DropConnection();
    tour.Glimpse("reconnecting");
    tour.ExpectReconnect();
    tour.Tap("UI_GET_BP");
    // Exactly 1 also shows that the purchase wasn't counted twice after the reconnection.
    tour.Expect("he has bought once", [&] { return tour.User().stamina.purchases == 1; });
    tour.Tap("BUTTON_OK");
    tour.ExpectSameOnServers();
}

void Rename(Tour& tour) {
    tour.Tap(Screen().Kind<CInfoBlock>());
    tour.Tap(kProfile.Text("UserInfo_babel_17"));
    tour.Type(kProfile.Kind<engine::EditBox>(), "Turnip");  // only the servers know that it is taken
    tour.Tap("BUTTON_OK");
    tour.Expect("UI_CHANGE_ERROR");
    tour.Glimpse("name-taken");

    // The refusal leaves the box open, so the second name is typed into the same one.
    tour.Type(kProfile.Kind<engine::EditBox>(), "Aldric");
    tour.Picture("rename");
    tour.Tap("BUTTON_OK");
    tour.Expect(kProfile.Text("Aldric"));
    tour.ExpectSameOnServers();
    tour.Picture("renamed");

    tour.Give(localserver::Gift::kDiamonds, 100);
    tour.Tap(kProfile.Text("UserInfo_babel_17"));
    tour.Tap("BUTTON_OK");
    tour.Expect("CHANGE_NAME");  // only the first time is free
    tour.Picture("rename-price");
    // The first tap declines the price and the second leaves the box, so the name stays as it is.
    tour.Tap("BUTTON_CANCEL");
    tour.Tap("BUTTON_CANCEL");
    tour.Tap(kProfile.Picture("button_23.png"));
    tour.ExpectNo(kProfile);

    tour.DropConnection();
    tour.ExpectReconnect();
    tour.ExpectSameOnServers();
}

void FindAllKept(Tour& tour) {
    // Read after the gift and the declined price, so it is the sum that must survive the restart.
    const int diamonds = tour.User().data.diamonds;
    tour.RestartServers();
    tour.Expect("MSG_SERVER_OTHER_CONNECT_ERROR");
    tour.Picture("servers-restarted");

    tour.ComeBack();
    // With narrows the block to the one that holds the name, so name and portrait are proved
    // together.
    tour.Expect(Screen().Kind<CInfoBlock>().With("Aldric").Picture("head102.png"));
    tour.Expect("his diamonds are as they were", [&] { return tour.User().data.diamonds == diamonds; });
    tour.Picture("back-again");
}

void BeginAsVeteran(Tour& tour) {
    tour.BeginInCity("Veterans' Hall");
    tour.Expect("he begins at level 60", [&] { return tour.User().GetLevel() == 60; });
    tour.Picture("veteran");

    tour.Tap(Screen().Kind<CInfoBlock>());
    tour.Picture("veteran-profile");
    tour.Tap(kProfile.Text("UserInfo_babel_16"));
    const Target lastHero = kHeads.Picture("head117.png");
    // The portrait of the last hero may be out of view, so the grid is dragged until it appears.
    tour.DragUntil(kHeads.Kind<CGridList>(), {0, 150}, lastHero);
    tour.Tap(lastHero);
    tour.Expect(Screen().Kind<CInfoBlock>().Picture("head117.png"));
    tour.ExpectSameOnServers();
    tour.Picture("veteran-portraits");
}

void Play(Tour& tour) {
    tour.BeginInCity("King's Meadow");
    ChangePortrait(tour);
    BuyStamina(tour);
    BuyAgainNextDay(tour);
    Rename(tour);
    FindAllKept(tour);
    BeginAsVeteran(tour);
}

// Built when the program starts, this object hands Play over under the tour's name; no other line
// here calls Play.
const RegisterTour registration("misc", Play);

}  // namespace
}  // namespace desktop
