#pragma once

#include <string>

#include "desktop/options.h"

namespace desktop {

// Plays the tour of that name, or all of them for none, and keeps the pictures of each in a folder of its name within
// this one. False, after lines that say why, when one fails or the name is unknown.
bool PlayTours(const Options& options, const std::string& name, const std::string& pictureFolder);

}  // namespace desktop
