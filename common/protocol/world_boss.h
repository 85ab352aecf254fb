#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/model/user/line_up.h"
#include "common/systems/hero/sent_hero.h"
#include "common/systems/world_boss/ranking.h"
#include "common/systems/world_boss/world_boss_system.h"
#include "common/world/message.h"

// The messages of the game system "worldboss". The server answers a request with whatever holds by now: the waiting
// page's data or the fight page's.

inline constexpr char kWorldBossSystemName[] = "worldboss";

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

namespace s2c_world_boss {
template <class... Fields>
using Message = SystemMessage<kWorldBossSystemName, Fields...>;

constexpr Message<SWorldBossWait> kWaitInfo{101};
constexpr Message<SWorldBossFight> kFightInfo{102};
constexpr Message<Result<EWorldBossError, SSentFighters>> kStartFight{103};
constexpr Message<bool> kRewardState{104};               // a reward is waiting for the player
constexpr Message<int32_t, uint32_t> kSelfTopInfo{105};  // the player's rank or 0, damage to this boss
constexpr Message<uint32_t> kEndFight{106};              // gold from the player's fights against this boss
}  // namespace s2c_world_boss

namespace c2s_world_boss {
template <class... Fields>
using Request = SystemRequest<kWorldBossSystemName, Fields...>;

constexpr Request<> kOpen{101, s2c_world_boss::kFightInfo};
constexpr Request<> kRefresh{101};                                        // the same, but the player doesn't wait
constexpr Request<LineUp> kStartFight{102, s2c_world_boss::kStartFight};  // the player's own heroes, without gaps
// damage that they have dealt, hit points that the boss has lost
constexpr Request<int32_t, int32_t> kEndFight{103, s2c_world_boss::kEndFight, kUntilAnswered};
constexpr Request<> kCoolTime{104, s2c_world_boss::kFightInfo};  // pays for the next fight to be allowed at once
constexpr Request<EWorldBossPower> kUpPower{105, s2c_world_boss::kFightInfo};
constexpr Request<> kGetReward{106, s2c_world_boss::kRewardState};
}  // namespace c2s_world_boss
