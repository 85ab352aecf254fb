#pragma once

#include <cstdint>
#include <vector>

#include "common/systems/activity/activity_info.h"
#include "common/systems/activity/user_activities.h"
#include "common/world/message.h"

// The messages of the game system "activity". An activity is named by its id.

inline constexpr char kActivitySystemName[] = "activity";

using SActivityList = Rows<uint8_t, SActivityInfo>;

struct SActivityClaim {
    static constexpr int32_t kRefused = -1;

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << activityId << key).IsError(); }

    uint64_t activityId = 0;
    int32_t key = 0;  // of the reward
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

// The best of an activity. The sender gives the whole ranking and the player who has asked for it.
struct SActivityRanking {
    bool Serialize(qo_lib::QoPacket& packet) { return ranked.SerializeTop(packet, player); }

    SActivityInfo ranked;  // without its definition
    const CGameUser* player = nullptr;
};

namespace s2c_activity {
template <class... Fields>
using Message = SystemMessage<kActivitySystemName, Fields...>;

constexpr Message<SActivityList> kInit{101};  // in place of all that the client has
constexpr Message<SActivityVersions> kChecked{102};
constexpr Message<SActivityList> kData{103};
constexpr Message<uint64_t, SActivityRanking> kTop{104};                // activity
constexpr Message<SActivityClaim, SActivityReceive> kRewardTaken{105};  // the key is kRefused for a refusal
}  // namespace s2c_activity

namespace c2s_activity {
template <class... Fields>
using Request = SystemRequest<kActivitySystemName, Fields...>;

constexpr Request<> kCheck{101, s2c_activity::kChecked};
constexpr Request<Rows<uint8_t, uint64_t>> kGetData{102, s2c_activity::kData};  // activities
constexpr Request<uint64_t> kGetTop{103, s2c_activity::kTop};                   // activity
constexpr Request<SActivityClaim> kTakeReward{104, s2c_activity::kRewardTaken};
}  // namespace c2s_activity
