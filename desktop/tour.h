#pragma once

#include <string>

#include "desktop/options.h"

namespace desktop {

// Plays the steps of tour_steps.cpp as a new player, on servers and in a data folder of its own that go with it, and
// saves a numbered picture of each. False, and a line that says why, when a step does not arrive or its picture is
// blank.
bool PlayTour(Options options, const std::string& pictureFolder);

}  // namespace desktop
