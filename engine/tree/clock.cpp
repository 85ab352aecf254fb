#include "engine/tree/clock.h"

#include <algorithm>
#include <cmath>

#include "engine/base/lasting.h"

namespace engine {
namespace {

// A longer frame means that the game was held up. It doesn't try to catch up with that time.
constexpr float kLongestFrame = 1;
// Timers and repeating actions catch up call by call, so a frame might never end without a limit.
constexpr float kFastestScale = 100;

struct Clock {
    float scale = 1;
    float interval = kDefaultFrameInterval;
    uint64_t frames = 0;
};

}  // namespace

float TimeScale() {
    return Lasting<Clock>().scale;
}

void SetTimeScale(float scale) {
    if (std::isfinite(scale) && scale >= 0) Lasting<Clock>().scale = std::min(scale, kFastestScale);
}

float FrameInterval() {
    return Lasting<Clock>().interval;
}

void SetFrameInterval(float seconds) {
    if (seconds > 0) Lasting<Clock>().interval = std::min(seconds, kLongestFrame);
}

uint64_t FrameCount() {
    return Lasting<Clock>().frames;
}

float BeginFrame(float realSeconds) {
    ++Lasting<Clock>().frames;
    return realSeconds > 0 ? std::min(realSeconds, kLongestFrame) * TimeScale() : 0;
}

void ResetClock() {
    Lasting<Clock>() = {};
}

}  // namespace engine
