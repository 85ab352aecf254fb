#pragma once

#include <cstdint>
#include <string>

#include "common/protocol/misc.h"

// A gift code and what it brings; the messages belong to the game system "misc".

enum CardTypeError : uint8_t {
    kCardOk = 0,
    kCardNotFound = 1,
    kCardHaveGot = 2,  // by this player
    kCardUsedUp = 3,   // by all players together
    kCardOverTime = 4,
    kCardOtherChannel = 5,
    kCardNotTime = 6,
};

struct SGiftCodeAnswer {
    CardTypeError error = kCardOk;
    std::string rewards;  // codes and counts, for PairRewards; only without an error
    std::string counts;

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << error;
        if (error == kCardOk) packet << rewards << counts;
        return !packet.IsError();
    }
};

namespace s2c_gift_code {
template <class... Fields>
using Message = SystemMessage<kMiscSystemName, Fields...>;

constexpr Message<SGiftCodeAnswer> kUsed{109};
}  // namespace s2c_gift_code

namespace c2s_gift_code {
template <class... Fields>
using Request = SystemRequest<kMiscSystemName, Fields...>;

constexpr Request<std::string> kUse{109};  // code
}  // namespace c2s_gift_code
