#pragma once

#include <cstdint>
#include <vector>

#include "common/model/record/record_io.h"
#include "common/model/user/user_values.h"
#include "common/protocol/misc.h"

// The commands for a player's list of blocked players, in the game system "misc".

namespace c2s_block_list {
enum Id : int16_t {
    kBlock = 114,    // SUserValues::BlockedPlayer
    kUnblock = 115,  // uint64 role id
};
constexpr const char* SystemOf(Id) {
    return kMiscSystemName;
}
}  // namespace c2s_block_list

namespace s2c_block_list {
enum Id : int16_t {
    kBlocked = 111,  // SBlockList
};
constexpr const char* SystemOf(Id) {
    return kMiscSystemName;
}
}  // namespace s2c_block_list

struct SBlockList {
    std::vector<SUserValues::BlockedPlayer> players;

    bool Serialize(qo_lib::QoPacket& packet) {
        SerializeList<int32_t>(packet, players);
        return !packet.IsError();
    }
};
