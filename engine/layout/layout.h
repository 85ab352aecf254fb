#pragma once

#include <string>

#include "engine/widgets/widget.h"

// Layout files: trees of widgets as JSON. README.md beside this file describes the format.
namespace engine {

// Makes a new tree at every call. Null, with a log line that names the place, for a missing or damaged file. Load the
// sheets first: an unknown frame is logged, and its widget has no picture. A file is parsed again only when it has
// changed or the search paths find a different one.
Ref<Widget> LoadLayout(const std::string& file);

void ForgetLayouts();

}  // namespace engine
