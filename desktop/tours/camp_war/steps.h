#pragma once

#include "desktop/touring/tour.h"

// The steps of the tour of the camp war. Each file contains those for one part of the feature.
namespace desktop {

constexpr int kApplegarth = 5;  // of the Lions

Target OnMap(int cityId);  // city.cpp

void SeeTheClosedCamp(Tour& tour);  // map.cpp
void JoinACamp(Tour& tour);
void ReadTheRules(Tour& tour);
void MeetTheEnemy(Tour& tour);
void TalkToTheCamp(Tour& tour);
void SpendMerit(Tour& tour);
void JoinAnotherCamp(Tour& tour);

void ConquerACity(Tour& tour);  // city.cpp
void CureTheWounded(Tour& tour);
void CallTeamsHome(Tour& tour);
void ComeBackTheNextDay(Tour& tour);
void ChangeSides(Tour& tour);

void VisitTheCourt(Tour& tour);  // court.cpp
void CollectHisPay(Tour& tour);
void RiseToTheTop(Tour& tour);

}  // namespace desktop
