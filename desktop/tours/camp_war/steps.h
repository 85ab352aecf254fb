#pragma once

#include "desktop/touring/tour.h"

// The steps of the tour of the camp war, in their order. A file holds those of one part of the feature.
namespace desktop {

void JoinACamp(Tour& tour);  // map.cpp
void ReadTheRules(Tour& tour);

}  // namespace desktop
