// The player against other players.

#include "desktop/touring/tour.h"
#include "desktop/tours/arenas/steps.h"

namespace desktop {
namespace {

void Play(Tour& tour) {
    tour.BeginInCity("Veterans' Hall");
    ClimbTheLadder(tour);
    DuelTheNeighbours(tour);
    FightAlone(tour);
    FightInATeam(tour);
    // Must directly follow FightInATeam, which leaves the arena's hall open; this step begins with
    // a button of that hall.
    BuyAFight(tour);
    LoseTheConnection(tour);
    VisitTheLaddersShop(tour);
}

const RegisterTour registration("arenas", Play);

}  // namespace
}  // namespace desktop
