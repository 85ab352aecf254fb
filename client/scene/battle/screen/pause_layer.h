#pragma once

#include <functional>

#include "engine/tree/layer.h"

// The menu over a paused battle: leave it, switch the sound on or off, continue.
engine::Ref<engine::Layer> CreatePauseLayer(std::function<void()> leave, std::function<void()> resume);
