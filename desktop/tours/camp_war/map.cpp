// The way to the map, the choice of a camp, the rules and the ranking.

#include "common/model/user/user.h"
#include "desktop/tours/camp_war/steps.h"

namespace desktop {

void JoinACamp(Tour& tour) {
    tour.TapBuilding(kFuncCampWar);
    tour.Expect("camp_war_choose");
    tour.Picture("choice");
}

void ReadTheRules(Tour&) {
}

}  // namespace desktop
