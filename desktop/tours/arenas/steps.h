#pragma once

namespace desktop {

class Tour;

// The steps of the tour "arenas", in the order of their story. Each begins and ends in the city, and finds what the
// former ones have left.
void ClimbTheLadder(Tour& tour);
void DuelTheNeighbours(Tour& tour);
void FightAlone(Tour& tour);
void FightInATeam(Tour& tour);  // of the family that he joins
void BuyAFight(Tour& tour);     // and on the next day the ranks are paid
void LoseTheConnection(Tour& tour);

}  // namespace desktop
