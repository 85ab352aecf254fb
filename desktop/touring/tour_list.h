#pragma once

#include <string>

#include "desktop/options.h"

namespace desktop {

// Plays the tour with that name, or all of them without a name, and stores the pictures of each in a subfolder with its
// name. When a tour fails or the name is unknown, it prints why and returns false.
bool PlayTours(const Options& options, const std::string& name, const std::string& pictureFolder);

}  // namespace desktop
