#pragma once

#include <cstdint>

#include "common/protocol/misc.h"

// The experience for a player's absence. Its messages belong to the game system "misc".

// What the player's last absence has brought. It can be bought once more; then both are 0.
struct SLeaveExp {
    uint32_t exp = 0;
    uint32_t seconds = 0;

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << exp << seconds).IsError(); }
};

namespace s2c_absence {
template <class... Fields>
using Message = SystemMessage<kMiscSystemName, Fields...>;

constexpr Message<SLeaveExp> kCameBack{132};  // of an absence that has just ended
constexpr Message<SLeaveExp> kLeft{133};      // of what can still be bought
}  // namespace s2c_absence

namespace c2s_absence {
template <class... Fields>
using Request = SystemRequest<kMiscSystemName, Fields...>;

constexpr Request<> kBuyAgain{124};  // the answer is kLeft
}  // namespace c2s_absence
