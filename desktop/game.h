#pragma once

#include <cstdint>
#include <memory>

#include "desktop/options.h"
#include "engine/host/app.h"

namespace desktop {

// The game as the options want it, with a stand-in for the phone's app, for a window or a headless host. It asks the
// update server on this port of the machine for all the others.
std::unique_ptr<engine::App> MakeGame(const Options& options, uint16_t updatePort);

}  // namespace desktop
