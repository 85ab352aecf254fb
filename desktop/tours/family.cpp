// The player among others: the family, the chat, and the mines that they fight for.

#include "desktop/touring/tour.h"
#include "desktop/tours/family/steps.h"

namespace desktop {
namespace {

void Play(Tour& tour) {
    tour.BeginInCity("Veterans' Hall");
    JoinAFamily(tour);
    WorshipAMember(tour);
    TalkToOthers(tour);
    LeaveAHero(tour);
    HireAHero(tour);
    ChallengeTheLeader(tour);
    LeadAFamily(tour);
    WorkInTheMines(tour);
    ClaimAMine(tour);
    WinTheMine(tour);
}

const RegisterTour registration("family", Play);

}  // namespace
}  // namespace desktop
