// The war of the three camps: a camp, a march, a conquest, the wounded, the court, and a new day.

#include "desktop/tours/camp_war/steps.h"

namespace desktop {
namespace {

void Play(Tour& tour) {
    tour.BeginInCity("King's Meadow");
    SeeTheClosedCamp(tour);
    tour.BeginInCity("Veterans' Hall");
    JoinACamp(tour);
    ReadTheRules(tour);
    ConquerACity(tour);
    CureTheWounded(tour);
    CallTeamsHome(tour);
    ComeBackTheNextDay(tour);
    MeetTheEnemy(tour);
    TalkToTheCamp(tour);
    VisitTheCourt(tour);
    SpendMerit(tour);
    CollectHisPay(tour);
    RiseToTheTop(tour);
    ChangeSides(tour);
    JoinAnotherCamp(tour);
}

const RegisterTour registration("camp-war", Play);

}  // namespace
}  // namespace desktop
