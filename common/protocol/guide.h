#pragma once

#include <cstdint>

#include "common/protocol/misc.h"
#include "common/world/wire.h"

// The commands of a new player's guide, which the game system "misc" carries.

namespace c2s_guide {
enum Id : int16_t {
    kSaveStep = 108,        // uint32 step: it is done
    kFirstFightDone = 111,  // the player has seen the tutorial fight, or skipped it
    kSkip = 125,            // the player has skipped the guide
};
constexpr const char* SystemOf(Id) {
    return kMiscSystemName;
}
}  // namespace c2s_guide

namespace s2c_guide {
enum Id : int16_t {
    kFirstFightDone = 101,
    kState = 129,  // SGuideState
};
constexpr const char* SystemOf(Id) {
    return kMiscSystemName;
}
}  // namespace s2c_guide

struct SGuideState {
    bool needForced = false;  // the steps that a new player cannot leave out are not over
    bool skipped = false;

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << needForced << skipped).IsError(); }
};
