#pragma once

#include <cstdint>

#include "common/protocol/misc.h"

// The experience for a player's absence. Its commands belong to the game system "misc".

namespace c2s_absence {
enum Id : int16_t { kBuyAgain = 124 };  // the answer is kLeft
constexpr const char* SystemOf(Id) {
    return kMiscSystemName;
}
}  // namespace c2s_absence

namespace s2c_absence {
enum Id : int16_t {
    kCameBack = 132,  // SLeaveExp, of an absence that has just ended
    kLeft = 133,      // SLeaveExp, of what can still be bought
};
constexpr const char* SystemOf(Id) {
    return kMiscSystemName;
}
}  // namespace s2c_absence

// What the player's last absence has brought. It can be bought once more; then both are 0.
struct SLeaveExp {
    uint32_t exp = 0;
    uint32_t seconds = 0;

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << exp << seconds).IsError(); }
};
