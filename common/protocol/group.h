#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "common/model/record/record_io.h"
#include "common/systems/group/group_record.h"
#include "common/world/wire.h"

// The commands of the game system "group".

constexpr char kGroupSystemName[] = "group";

namespace c2s_group {
enum Id : int16_t {
    kGetLuck = 101,  // uint16 group id
    kLevelUp = 102,  // SGroupLevelUp
};
constexpr const char* SystemOf(Id) {
    return kGroupSystemName;
}
}  // namespace c2s_group

namespace s2c_group {
enum Id : int16_t {
    kInfo = 101,        // SGroupList
    kLuck = 102,        // uint16 group id, float luck
    kLevelledUp = 103,  // byte result (0 for success), uint16 group id, GroupUserInfo
};
constexpr const char* SystemOf(Id) {
    return kGroupSystemName;
}
}  // namespace s2c_group

struct SGroupList {
    bool Serialize(qo_lib::QoPacket& packet) {
        SerializeList<uint16_t>(packet, groups);
        return !packet.IsError();
    }

    std::vector<GroupUserInfo> groups;
};

struct SGroupLevelUp {
    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << groupId << materials).IsError(); }

    uint16_t groupId = 0;
    std::array<int32_t, 3> materials{};  // item ids, 0 for an empty place
};
