#pragma once

#include <functional>

#include "engine/tree/layer.h"

// Lies over a paused battle: leave it, sound on or off, go on.
engine::Ref<engine::Layer> CreatePauseLayer(std::function<void()> leave, std::function<void()> resume);
