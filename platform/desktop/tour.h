#pragma once

#include <string>

#include "engine/host/headless.h"

namespace desktop {

// Follows the launched game on its way in, and saves each screen as NAME.png; false, and a line, when it gets stuck.
bool PlayTour(engine::Headless& host, const std::string& folder);

}  // namespace desktop
