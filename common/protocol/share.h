#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "common/protocol/misc.h"

// A player shares the game with friends, and gets a reward for it once a day. The commands belong to the game system
// "misc".

enum EShareState : uint8_t { kNotShared, kShared, kShareRewarded };

namespace c2s_share {
enum Id : int16_t { kShare = 122 };  // SShare
constexpr const char* SystemOf(Id) {
    return kMiscSystemName;
}
}  // namespace c2s_share

namespace s2c_share {
enum Id : int16_t {
    kState = 130,  // byte EShareState; with kShareRewarded after kShared two texts, the rewards' codes and their counts
    kTold = 131,   // byte
};
constexpr const char* SystemOf(Id) {
    return kMiscSystemName;
}
}  // namespace s2c_share

// Two requests have one id. The second has a byte, and nothing else may follow it in its packet.
struct SShare {
    std::optional<uint8_t> kind;

    bool Serialize(qo_lib::QoPacket& packet) {
        if (packet.IsReading() && packet.GetUnreadSize() == 1) kind = 0;
        if (kind) packet << *kind;
        return !packet.IsError();
    }
};
