// The expeditions: a landing, sweeps until no ticket is left, and the treasure behind a ticket of its own.

#include "common/model/user/user.h"
#include "desktop/touring/tour.h"
#include "desktop/tours/modes/steps.h"

namespace desktop {
namespace {

const Target kAreas = Window(kFuncExplore);
const Target kPlaces = Window(kFuncExplorePlace);
const Target kStage = Window(kFuncStageInfo);
const Target kLineUp = Window(kFuncLineUp);

const Target kPalmIsle = kAreas.Picture("explore_isle_1.png");
const Target kLibrary = kAreas.Picture("explore_isle_8.png");

// Ends with the places window open during the cool-down, which is where SweepAndBuy goes on.
void LandAndWin(Tour& tour) {
    tour.TapBuilding(kFuncExplore);
    tour.Expect(kPalmIsle);
    tour.Picture("expeditions");
    tour.Tap(kAreas.Text("EXPLORE_DESC"));
    tour.Picture("log-book");
    tour.Tap(kAreas.Text("EXPLORE_DESC_CLOSE"));
    tour.Tap(kAreas.Picture("explore_isle_2.png"));  // in the fog today
    tour.Picture("closed-island");

    tour.Tap(kPalmIsle);
    tour.Expect(kPlaces);
    tour.Picture("places");
    tour.Tap(kPlaces.Picture("explore_place_1_1.png"));
    tour.Expect(kStage);
    tour.Picture("exploration-stage");
    tour.Tap(kStage.Text("BattleInfo_Label_140"));
    tour.Expect(kLineUp);
    tour.Picture("exploration-crew");
    FightOnStage(tour);
    tour.Picture("exploration-won");
    tour.Tap("END_BUTTON_LEAVE");

    // Leaving the battle leads back to the islands, so the places have to be opened again before
    // their cool-down can be seen.
    tour.Tap(kPalmIsle);
    tour.Expect(kPlaces.Text("expiore_label_2_1"));
    tour.Glimpse("cool-down");
    tour.ExpectSameOnServers();
}

// Starts in the places window that LandAndWin has left open, and moves the time on first, because
// the place was still cooling down.
void SweepAndBuy(Tour& tour) {
    tour.Skip(10min);
    tour.Tap(kPlaces.Picture("explore_place_1_1.png"));
    tour.Picture("exploration-sweeps");
    tour.Tap(kStage.Text("UI_BATTLE_RAIDS10"));
    // The count has to come down to exactly 0, so that any count above 0 after the purchase can
    // only come from the new tickets.
    tour.Expect("no ticket is left", [&] { return tour.User().explore.shared.count == 0; });
    // Two windows lie over the places by now, so the sweep's result is closed first and the stage
    // after it.
    tour.Tap(Window(kFuncRaids).Picture("button_23.png"));
    tour.Tap(kStage.Picture("button_18.png"));

    tour.Picture("no-tickets");
    tour.Tap(kPlaces.Text("EXPLORE_BUY"));
    tour.Picture("ticket-offer");
    tour.Tap("BUTTON_OK");
    tour.Expect("he has new tickets", [&] { return tour.User().explore.shared.count > 0; });
    tour.Tap(kPlaces.Picture("button_23.png"));
    tour.ExpectNo(kPlaces);
    tour.ExpectSameOnServers();
}

// Each tab must be in reach from each other one.
void LookThroughTheTabs(Tour& tour) {
    // Each tab is paired with an island that it shows, and seeing that island proves that the tab
    // has really opened.
    const struct {
        const char* tab;
        Target island;
    } tabs[] = {{"EXPLORE_TAB_1", kPalmIsle},
                {"EXPLORE_TAB_2", kAreas.Picture("explore_isle_5.png")},
                {"EXPLORE_TAB_3", kLibrary}};
    // The first tab, index 0, is open at the start, so the moves are 0-1, 1-2, 2-1, 1-0, 0-2 and
    // 2-0. These are all six ordered pairs of three tabs, each taken once; another order or
    // another starting tab would leave a pair out.
    for (const int index : {1, 2, 1, 0, 2, 0}) {
        tour.Tap(kAreas.Text(tabs[index].tab));
        tour.Expect(tabs[index].island);
    }
}

// Needs the islands window with its first tab open, as SweepAndBuy leaves it. The treasure place
// is entered twice, first with the free ticket and then with a bought one.
void OpenATreasure(Tour& tour) {
    LookThroughTheTabs(tour);
    tour.Tap(kAreas.Text("EXPLORE_TAB_3"));
    tour.Picture("treasures");
    tour.Tap(kAreas.Text("EXPLORE_RULES"));
    tour.Picture("treasure-rules");
    tour.Tap(Screen().At({0.5f, 0.1f}));

    tour.Tap(kLibrary);
    tour.Picture("treasure-places");
    tour.Tap(kPlaces.Picture("explore_place_8_1.png"));
    tour.Picture("free-ticket");
    tour.Tap("BUTTON_OK");
    tour.Picture("treasure-stage");
    tour.Tap(kStage.Text("BattleInfo_Label_140"));
    FightOnStage(tour);
    tour.Tap("END_BUTTON_LEAVE");

    tour.Tap(kLibrary);  // the same tab has come back
    tour.Tap(kPlaces.Picture("explore_place_8_1.png"));
    tour.Picture("treasure-offer");
    tour.Tap("BUTTON_OK");
    // Both the offer and the message after it are closed by BUTTON_OK. Waiting for this text in
    // between keeps the second tap from landing on the offer again.
    tour.Expect("explore_sd_buy_ok");
    tour.Tap("BUTTON_OK");
    tour.Picture("treasure-bought");
    tour.Tap(kPlaces.Picture("button_23.png"));
    tour.Tap(kAreas.Picture("button_18.png"));
    tour.ExpectNo(kAreas);
    tour.ExpectSameOnServers();
}

}  // namespace

// The three parts can't be reordered or run alone, since each goes on in the window where the one
// before it stopped. Only the last one closes the islands and returns to the city.
void SetOutOnExpeditions(Tour& tour) {
    LandAndWin(tour);
    SweepAndBuy(tour);
    OpenATreasure(tour);
}

}  // namespace desktop
