#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/tree/node.h"

namespace engine {
class Text;
}

constexpr const char* kClockFormat = "%02d:%02d:%02d";  // hours, minutes and seconds

std::string FormatDuration(const char* format, int64_t seconds);

// Counts down to a second of the server's time, so that neither a pause nor the phone's clock can distort it.
//
//     Countdown(Get<Text>(kTimeLeft), shop.refreshTime, kClockFormat, [this] { AskForGoods(); });
//
// The remaining seconds are reported at once and at each change, down to 0. The end follows in a frame of its own. A
// node has one countdown, which is removed with it. A new countdown replaces it.
void Countdown(engine::Node& node, uint32_t endTime, std::function<void(uint32_t secondsLeft)> show,
               std::function<void()> onEnd = {});
void Countdown(engine::Text& text, uint32_t endTime, std::string format, std::function<void()> onEnd = {});
void StopCountdown(engine::Node& node);
