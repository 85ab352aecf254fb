#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/model/record/record_io.h"
#include "common/model/user/line_up.h"
#include "common/systems/world_boss/ranking.h"
#include "common/world/wire.h"

// The commands of the game system "worldboss". The server answers a request with whatever holds by now: the waiting
// page's data or the fight page's.

constexpr char kWorldBossSystemName[] = "worldboss";

namespace c2s_world_boss {
enum Id : int16_t {
    kOpen = 101,
    kStartFight = 102,  // LineUp of the player's own heroes, without gaps
    kEndFight = 103,    // int32 damage that they have dealt, int32 hit points that the boss has lost
    kCoolTime = 104,    // pays for the next fight to be allowed at once
    kUpPower = 105,     // byte EWorldBossPower
    kGetReward = 106,
};
constexpr const char* SystemOf(Id) {
    return kWorldBossSystemName;
}
}  // namespace c2s_world_boss

namespace s2c_world_boss {
enum Id : int16_t {
    kWaitInfo = 101,   // SWorldBossWait
    kFightInfo = 102,  // SWorldBossFight
    // byte EWorldBossError; with 0 the copies of the player's five heroes, as mode_fight.h reads them
    kStartFight = 103,
    kRewardState = 104,  // bool: a reward is waiting for the player
    kSelfTopInfo = 105,  // int32 the player's rank or 0, uint32 damage to this boss
    kEndFight = 106,     // uint32 gold from the player's fights against this boss
};
constexpr const char* SystemOf(Id) {
    return kWorldBossSystemName;
}
}  // namespace s2c_world_boss

enum EWorldBossPower : uint8_t { kPowerForGold = 1, kPowerForDiamonds = 2 };

// While nobody can fight.
struct SWorldBossWait {
    uint32_t nextStart = 0;   // in server time
    bool hasDetails = false;  // without them only the time is told
    bool isAboutToStart = false;
    std::string killer;                  // of the last boss; empty when nobody has beaten it
    std::vector<WorldBossRanking> best;  // not while the next one is about to come

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << nextStart << hasDetails;
        if (hasDetails) packet << isAboutToStart << killer;
        if (hasDetails && !isAboutToStart) {
            SerializeList<uint8_t>(packet, best, [&packet](WorldBossRanking& entry) { entry.SerializeTop(packet); });
        }
        return !packet.IsError();
    }
};

struct SWorldBossFight {
    uint32_t nextFightTime = 0;  // the player's, in server time
    int32_t maxHp = 0;
    int32_t hp = 0;
    bool hasPower = false;  // for the player's next fight
    uint16_t level = 0;
    uint8_t coolDownPurchases = 0;  // today
    uint32_t rank = 0;              // the player's, or 0
    uint32_t damage = 0;
    LineUp lineUp = kEmptyLineUp;

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << nextFightTime << maxHp << hp << hasPower << level << coolDownPurchases << rank << damage << lineUp;
        return !packet.IsError();
    }
};
