// Heroes and their items: a veteran goes from window to window and makes the heroes stronger.

#include "desktop/tours/heroes/steps.h"

#include "common/model/user/user.h"
#include "desktop/touring/tour.h"

namespace desktop {
namespace {

int PowerOfAll(Tour& tour) {
    tour.User().ComposeHeroGS();
    return tour.User().combat.total;
}

void ComeBack(Tour& tour) {
    const int power = PowerOfAll(tour);
    tour.RestartServers();
    tour.ComeBack();
    tour.Expect("his heroes are as strong as they were", [&] { return PowerOfAll(tour) == power; });
}

void Play(Tour& tour) {
    tour.BeginInCity("Veterans' Hall");
    MakeAndExchangeItems(tour);
    UseTheBag(tour);
    SummonAndDressHeroes(tour);
    EnchantPieces(tour);
    TrainAHero(tour);
    RaiseAGroup(tour);
    ComeBack(tour);
}

const RegisterTour registration("heroes", Play);

}  // namespace
}  // namespace desktop
