#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "common/protocol/misc.h"

// A player shares the game with friends, and gets a reward for it once a day. The messages belong to the game system
// "misc".

enum EShareState : uint8_t { kNotShared, kShared, kShareRewarded };

// Two requests have one id. The second has a byte, and nothing else may follow it in its packet.
struct SShare {
    std::optional<uint8_t> kind;

    bool Serialize(qo_lib::QoPacket& packet) {
        if (packet.IsReading() && packet.GetUnreadSize() == 1) kind = 0;
        if (kind) packet << *kind;
        return !packet.IsError();
    }
};

// The reward comes with the step from kShared to kShareRewarded. Both ends know the state before it, which doesn't
// travel.
struct SShareState {
    uint8_t before = kNotShared;
    uint8_t state = kNotShared;  // EShareState
    std::string codes;           // of the rewards, for PairRewards, and their counts
    std::string counts;

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << state;
        if (before == kShared && state == kShareRewarded) packet << codes << counts;
        return !packet.IsError();
    }
};
using SShareProgress = Form<&SShareState::Serialize>;

namespace s2c_share {
template <class... Fields>
using Message = SystemMessage<kMiscSystemName, Fields...>;

constexpr Message<SShareProgress> kState{130};
constexpr Message<uint8_t> kTold{131};  // the kind that was told
}  // namespace s2c_share

namespace c2s_share {
template <class... Fields>
using Request = SystemRequest<kMiscSystemName, Fields...>;

constexpr Request<SShare> kShare{122};
}  // namespace c2s_share
