#pragma once

#include <cstdint>
#include <string>

#include "common/protocol/misc.h"

// A player can bind one friend, permanently. The messages belong to the game system "misc".

struct SFoundFriend {
    uint8_t found = 0;  // only 1 is followed by the rest
    uint64_t id = 0;
    int32_t level = 0;
    std::string name;

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << found;
        if (found == 1) packet << id << level << name;
        return !packet.IsError();
    }
};

struct SBoundFriend {
    uint8_t bound = 0;  // only 1 is followed by the rest
    uint64_t id = 0;
    std::string name;

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << bound;
        if (bound == 1) packet << id << name;
        return !packet.IsError();
    }
};

namespace s2c_friend {
template <class... Fields>
using Message = SystemMessage<kMiscSystemName, Fields...>;

constexpr Message<SFoundFriend> kFound{123};
constexpr Message<SBoundFriend> kBound{124};
constexpr Message<std::string> kName{125};
}  // namespace s2c_friend

namespace c2s_friend {
template <class... Fields>
using Request = SystemRequest<kMiscSystemName, Fields...>;

constexpr Request<uint64_t> kFind{117};  // role
constexpr Request<> kBind{118};          // the one that was found last
constexpr Request<> kGetName{119};
}  // namespace c2s_friend
