#pragma once

#include <cstdint>
#include <vector>

#include "common/model/record/record_io.h"
#include "common/systems/activity/activity_info.h"
#include "common/systems/activity/user_activities.h"
#include "common/world/wire.h"

// The commands of the game system "activity".

constexpr char kActivitySystemName[] = "activity";

namespace c2s_activity {
enum Id : int16_t {
    kCheck = 101,       // nothing
    kGetData = 102,     // SActivityIds
    kGetTop = 103,      // uint64 activity
    kTakeReward = 104,  // SActivityClaim
};
constexpr const char* SystemOf(Id) {
    return kActivitySystemName;
}
}  // namespace c2s_activity

namespace s2c_activity {
enum Id : int16_t {
    kInit = 101,         // SActivityList, in place of all that the client has
    kChecked = 102,      // SActivityVersions
    kData = 103,         // SActivityList
    kTop = 104,          // uint64 activity, its ranking by SActivityInfo::SerializeTop
    kRewardTaken = 105,  // SActivityClaim with the key -1 for a refusal, SActivityReceive
};
constexpr const char* SystemOf(Id) {
    return kActivitySystemName;
}
}  // namespace s2c_activity

struct SActivityIds {
    bool Serialize(qo_lib::QoPacket& packet) {
        SerializeList<uint8_t>(packet, ids, [&packet](uint64_t& id) { packet << id; });
        return !packet.IsError();
    }

    std::vector<uint64_t> ids;
};

struct SActivityClaim {
    static constexpr int32_t kRefused = -1;

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << activityId << key).IsError(); }

    uint64_t activityId = 0;
    int32_t key = 0;  // of the reward
};

struct SActivityList {
    bool Serialize(qo_lib::QoPacket& packet) {
        SerializeList<uint8_t>(packet, activities);
        return !packet.IsError();
    }

    std::vector<SActivityInfo> activities;
};

// All activities that the server knows, and the player's records of them.
struct SActivityVersions {
    struct SVersion {
        bool Serialize(qo_lib::QoPacket& packet) { return !(packet << activityId << version).IsError(); }

        uint64_t activityId = 0;
        uint8_t version = 0;
    };

    bool Serialize(qo_lib::QoPacket& packet) {
        SerializeList<uint8_t>(packet, versions);
        return records.Serialize(packet);
    }

    std::vector<SVersion> versions;
    CUserActivityData records;
};
