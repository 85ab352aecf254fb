#pragma once

namespace desktop {

class Tour;

// The steps of the tour "heroes". Each begins and ends in the city, and continues with what the previous ones have
// left.
void MakeAndExchangeItems(Tour& tour);
void UseTheBag(Tour& tour);
void SummonAndDressHeroes(Tour& tour);
void EnchantPieces(Tour& tour);
void TrainAHero(Tour& tour);
void RaiseAGroup(Tour& tour);

}  // namespace desktop
