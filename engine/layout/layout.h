#pragma once

#include <string>

#include "engine/widgets/widget.h"

// Layout files: trees of widgets as JSON, in the form that README.md beside this file tells.
namespace engine {

// A new tree at every call; null, and a log line that names the place, for a file that is missing or damaged.
// Load the sheets first: an unknown frame is logged and leaves its widget without that picture.
// A file is parsed once, and again when the search paths find another or it has changed.
Ref<Widget> LoadLayout(const std::string& file);

void ForgetLayouts();

}  // namespace engine
