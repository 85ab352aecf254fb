#pragma once

#include <cstdint>

#include "common/protocol/misc.h"
#include "common/world/message.h"

// The messages of a new player's guide, which the game system "misc" carries.

struct SGuideState {
    bool needForced = false;  // the steps that a new player cannot leave out are not over
    bool skipped = false;

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << needForced << skipped).IsError(); }
};

namespace s2c_guide {
template <class... Fields>
using Message = SystemMessage<kMiscSystemName, Fields...>;

constexpr Message<> kFirstFightDone{101};
constexpr Message<SGuideState> kState{129};
}  // namespace s2c_guide

namespace c2s_guide {
template <class... Fields>
using Request = SystemRequest<kMiscSystemName, Fields...>;

constexpr Request<uint32_t> kSaveStep{108};  // step: it is done
constexpr Request<> kFirstFightDone{111};    // the player has seen the tutorial fight, or skipped it
constexpr Request<> kSkip{125};              // the player has skipped the guide
}  // namespace c2s_guide
