// More ways to play than the campaign, each from its building to its reward.

#include "desktop/touring/tour.h"
#include "desktop/tours/modes/steps.h"

namespace desktop {
namespace {

void Play(Tour& tour) {
    tour.BeginInCity("Veterans' Hall");
    TakeTheChallenge(tour);
    OpenTheShells(tour);
    SetOutOnExpeditions(tour);
    ClimbTheTower(tour);
    BeatTheWorldBoss(tour);
    EngraveTheMarks(tour);
}

const RegisterTour registration("modes", Play);

}  // namespace
}  // namespace desktop
