// The tower: a lost fight leaves wounds, victories lead up, and a fast climb leads back to the best floor.

#include "client/scene/battle/map_client.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/kit/hero_head.h"
#include "client/ui/modes/tower/floor.h"
#include "common/data/npc_table.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/systems/tower/user_tower.h"
#include "desktop/touring/tour.h"
#include "desktop/tours/family/steps.h"
#include "desktop/tours/modes/steps.h"

namespace desktop {
namespace {

const Target kTower = Window(kFuncTower);
const Target kLineUp = Window(kFuncLineUp);

// A reference into the player's data, asked for again in each check so that it follows the climb.
CBabelHeroInfo& Climb(Tour& tour) {
    return tour.User().GetBabel();
}

// Picks the floor entry that contains the level text for this number, so the entries' order on the
// screen doesn't matter.
Target Floor(int number) {
    return kTower.Kind<BabelFloorInfo>().With(Screen().Text("UI_BABEL_TEXT_LEVEL", number));
}

// Stops at the view of the enemies, so that the caller can take a picture before tapping the fight
// button itself.
void OpenDoor(Tour& tour, int floor) {
    tour.Tap(Floor(floor).Picture("decorate_131.png"));
    tour.Expect(kTower.Picture("rival_fight.png"));
}

// Taps the same spot once for each hero to be removed; a count of 0 taps nothing.
void Dismiss(Tour& tour, int heroes) {
    for (; heroes > 0; --heroes) tour.Tap(kLineUp.Tag(101));
}

// Finds the hero by the name shown in the list, and drags the list only if that name isn't in
// reach yet. The id must exist in the table, since its row is used unchecked.
void Choose(Tour& tour, int npcId) {
    const Target hero = kLineUp.Kind<CGridList>().Text(ResFindNpc(npcId)->name);
    if (!hero.Find()) tour.DragUntil(kLineUp.Kind<CGridList>(), {0, 200}, hero);
    tour.Tap(hero);
}

void HireAFriend(Tour& tour) {
    tour.Tap(kLineUp.Text("Lineup_hired"));
    tour.Tap(kLineUp.Kind<CGridList>().Kind<CStarLvHead>().Nth(0));
    tour.Picture("tower-hire");
}

// Unlike FightOnStage, this returns as soon as the battle is settled and doesn't wait for the
// leave button. Victory and defeat both count as the end, so a caller who needs a victory must
// check for it.
void Fight(Tour& tour, const char* glimpse = nullptr) {
    tour.Tap(kLineUp.Text("Lineup_start"));
    tour.Expect("the battle has begun", [] { return MapSystem()->GetCurMap() != nullptr; });
    // Without a name for the glimpse, the three seconds of waiting are left out too.
    if (glimpse) {
        tour.Wait(3s);
        tour.Glimpse(glimpse);
    }
    tour.Expect(
        "the fight is over", [] { return MapSystem()->GetCurMap() && MapSystem()->GetCurMap()->settled; }, 240s);
}

// Leaves the list of gains open; the caller closes it with BUTTON_OK before going on.
void TakeTheChest(Tour& tour, int floor) {
    tour.Tap(Floor(floor).Picture("decorate_129.png"));
    tour.Expect("UI_BABEL_GAIN");
}

}  // namespace

void ClimbTheTower(Tour& tour) {
    constexpr int kLoneFighter = 109;
    JoinHearth(tour);
    tour.TapBuilding(kFuncTower);
    tour.Expect(Floor(1));
    tour.Picture("tower");
    tour.Tap(kTower.Text("UI_BABEL_RULES"));
    tour.Picture("tower-rules");
    tour.Tap(kTower.Text("UI_BABEL_RULES"));
    tour.Tap(Floor(1).Picture("decorate_129.png"));
    tour.Picture("tower-chest-preview");
    tour.Tap("UI_BABEL_CHEST");

    OpenDoor(tour, 1);
    tour.Picture("tower-enemies");
    tour.Tap(kTower.Picture("rival_fight.png"));
    // The line-up is emptied first, so that the chosen hero really stands alone and the fight can
    // be lost.
    Dismiss(tour, kLineUpSize);
    Choose(tour, kLoneFighter);
    tour.Picture("tower-lone-fighter");
    Fight(tour);
    tour.Picture("tower-lost");
    tour.Tap("END_BUTTON_LEAVE");
    // The same door is opened again, because the lost fight hasn't led up and its wounds show on
    // the same enemies.
    OpenDoor(tour, 1);
    tour.Picture("tower-wounded-enemies");
    tour.Tap(kTower.Picture("rival_fight.png"));
    tour.Picture("tower-fallen-hero");

    // One tap is enough here, as the line-up holds just the lone fighter from the lost fight.
    Dismiss(tour, 1);
    HireAFriend(tour);
    Fight(tour, "tower-fight");
    // The leave button comes after the lost fight as well, so this text is what tells that the
    // floor has been won.
    tour.Expect("END_FLOOR");
    tour.Picture("tower-won");
    tour.Tap("END_BUTTON_LEAVE");
    tour.Picture("tower-chest-waits");
    TakeTheChest(tour, 1);
    tour.Picture("tower-chest");
    tour.Tap(kTower.Text("BUTTON_OK"));
    tour.ExpectSameOnServers();

    // No friend is hired in these rounds: the one from the first floor must still be in the
    // climb's data, which the check before each fight makes sure of. The climb starts on floor 1,
    // and the victories on 1, 2 and 3 lead to floor 4.
    for (int floor = 2; floor <= 3; ++floor) {
        OpenDoor(tour, floor);
        tour.Tap(kTower.Picture("rival_fight.png"));
        tour.Expect("the hired hero goes along", [&] { return Climb(tour).hire.hero.Get() != nullptr; });
        if (floor == 2) tour.Picture("tower-hired");
        Fight(tour);
        tour.Tap("END_BUTTON_LEAVE");
        TakeTheChest(tour, floor);
        tour.Tap(kTower.Text("BUTTON_OK"));
    }
    tour.Expect("he stands on the fourth floor", [&] { return Climb(tour).floor == 4; });
    tour.Picture("tower-fourth-floor");
    tour.Tap(kTower.Text("SHOP_TITLE_TOWER"));
    tour.Expect(Window(kFuncTowerShop));
    tour.Wait(1s);
    // the player's junk, in the first shop of the day
    if (Screen().Text("UI_ITEM_SELL").Find()) tour.Tap("UI_ITEM_SELL");
    tour.Picture("tower-shop");
    tour.Tap(Window(kFuncTowerShop).Picture("button_18.png"));

    // The reset leads from floor 4 to 1, and the fast climb back to 4. Waiting for floor 1 in
    // between matters, since the last check would otherwise hold even if nothing had happened.
    tour.Tap(kTower.Text("UI_BABEL_RESET"));
    tour.Picture("tower-reset");
    tour.Tap("BUTTON_OK");
    tour.Expect("he begins again", [&] { return Climb(tour).floor == 1; });
    tour.Tap(kTower.Text("UI_BABEL_FAST"));
    tour.Picture("tower-fast-climb");
    tour.Tap("BUTTON_OK");
    tour.Expect("UI_BABEL_GAIN");
    tour.Picture("tower-climbed");
    tour.Tap(kTower.Text("BUTTON_OK"));
    tour.Expect("he is back on the fourth floor", [&] { return Climb(tour).floor == 4; });
    tour.ExpectSameOnServers();

    // Kept in a local variable across the restart, to be compared with what the player has after
    // coming back.
    const int coins = tour.User().tower.patches;
    tour.Quit();
    tour.ComeBack();
    tour.Expect("his climb is kept", [&] { return Climb(tour).floor == 4 && tour.User().tower.patches == coins; });
}

}  // namespace desktop
