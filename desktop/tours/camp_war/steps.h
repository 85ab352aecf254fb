#pragma once

#include "desktop/touring/tour.h"

// The steps of the tour of the camp war, in their order. A file holds those of one part of the feature.
namespace desktop {

void JoinACamp(Tour& tour);  // map.cpp
void ReadTheRules(Tour& tour);

void ConquerACity(Tour& tour);  // city.cpp
void CureTheWounded(Tour& tour);
void CallTeamsHome(Tour& tour);
void ComeBackTheNextDay(Tour& tour);
void ChangeSides(Tour& tour);

void VisitTheCourt(Tour& tour);  // court.cpp
void CollectHisPay(Tour& tour);
void RiseToTheTop(Tour& tour);

}  // namespace desktop
