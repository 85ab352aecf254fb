// The war of the three camps: a camp, a march, a conquest, the wounded, the court, and a new day.

#include "desktop/tours/camp_war/steps.h"

namespace desktop {
namespace {

void Play(Tour& tour) {
    tour.BeginInCity("Veterans' Hall");
    JoinACamp(tour);
    ReadTheRules(tour);
}

const RegisterTour registration("camp-war", Play);

}  // namespace
}  // namespace desktop
