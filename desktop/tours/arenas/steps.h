#pragma once

namespace desktop {

class Tour;

// The steps of the tour "arenas", in the order of their story. Each begins and ends in the city, and continues with
// what the previous ones have left.
void ClimbTheLadder(Tour& tour);
void DuelTheNeighbours(Tour& tour);
void FightAlone(Tour& tour);
void FightInATeam(Tour& tour);  // of the family that the player joins
void BuyAFight(Tour& tour);     // and on the next day the ranks are paid
void LoseTheConnection(Tour& tour);
void VisitTheLaddersShop(Tour& tour);

}  // namespace desktop
