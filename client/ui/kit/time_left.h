#pragma once

#include <cstdint>
#include <string>

// How long something still takes, in two units at most: "2 d 5 h", "3 h 12 min", or "under 1 min".
//
//     Countdown(text, endTime, [&text](uint32_t left) { text.SetText(TimeLeftText(left)); });
std::string TimeLeftText(uint32_t seconds);
