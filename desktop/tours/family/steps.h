#pragma once

namespace desktop {

class Tour;

// The steps of the tour "family", in the order of their story. Each begins and ends in the city, and continues with
// what the previous ones have left.
void JoinAFamily(Tour& tour);
void WorshipAMember(Tour& tour);
void TalkToOthers(Tour& tour);
void LeaveAHero(Tour& tour);          // in the garrison
void HireAHero(Tour& tour);           // for a stage
void ChallengeTheLeader(Tour& tour);  // and leave
void LeadAFamily(Tour& tour);
void WorkInTheMines(Tour& tour);
void ClaimAMine(Tour& tour);  // as a leader, on the first day
void WinTheMine(Tour& tour);  // on the next Saturday

// For other tours too.
void OpenFamily(Tour& tour);  // the window, from the city
void JoinHearth(Tour& tour);  // a family that admits at once, and back to the city

}  // namespace desktop
