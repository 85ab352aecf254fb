#pragma once

namespace desktop {

class Tour;

// The steps of the tour "modes", in the order of their story. Each begins and ends in the city, and continues with what
// the previous ones have left.
void TakeTheChallenge(Tour& tour);
void OpenTheShells(Tour& tour);
void SetOutOnExpeditions(Tour& tour);
void ClimbTheTower(Tour& tour);
void BeatTheWorldBoss(Tour& tour);
void EngraveTheMarks(Tour& tour);

void FightOnStage(Tour& tour);  // from the line-up to the button that leaves the result

}  // namespace desktop
