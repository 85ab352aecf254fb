// The rankings: all six of them, and the heroes of a player with a high rank.

#include "desktop/touring/tour.h"
#include "desktop/tours/economy/steps.h"

namespace desktop {
namespace {

const Target kRankings = Window(kFuncRankings);

}  // namespace

void ReadTheRankings(Tour& tour) {
    tour.TapBuilding(kFuncRankings);
    tour.Expect(kRankings.Text("Evenfall"));
    tour.Picture("levels");
    tour.Hold(kRankings.Text("Queen Bee"));
    tour.Picture("team");
    tour.Lift();

    for (const char* tab : {"top_tab_family", "top_tab_arena", "top_tab_tower", "top_tab_power", "top_tab_hero"}) {
        tour.Tap(kRankings.Text(tab));
        tour.Picture(tab + 8);
    }
    tour.Tap(kRankings.Picture("button_23.png"));
    tour.ExpectNo(kRankings);
}

}  // namespace desktop
