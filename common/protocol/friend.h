#pragma once

#include <cstdint>
#include <string>

#include "common/protocol/misc.h"

// A player can bind one friend, permanently. The commands belong to the game system "misc".

namespace c2s_friend {
enum Id : int16_t {
    kFind = 117,  // uint64 role id
    kBind = 118,  // the one that was found last
    kGetName = 119,
};
constexpr const char* SystemOf(Id) {
    return kMiscSystemName;
}
}  // namespace c2s_friend

namespace s2c_friend {
enum Id : int16_t {
    kFound = 123,  // SFoundFriend
    kBound = 124,  // SBoundFriend
    kName = 125,   // string name
};
constexpr const char* SystemOf(Id) {
    return kMiscSystemName;
}
}  // namespace s2c_friend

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
