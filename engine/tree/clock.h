#pragma once

#include <cstdint>

namespace engine {

constexpr float kDefaultFrameInterval = 1.0f / 40;

// The speed of timers, updates, actions and figures together. 1 is real time, 100 the maximum.
float TimeScale();
void SetTimeScale(float scale);

// The seconds that the host waits between two frames.
float FrameInterval();
void SetFrameInterval(float seconds);

uint64_t FrameCount();  // since the engine started

// Called by the engine only.
float BeginFrame(float realSeconds);  // counts the frame and returns the seconds that pass in it for the nodes
void ResetClock();

}  // namespace engine
