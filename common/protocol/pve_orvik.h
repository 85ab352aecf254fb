#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

#include "common/model/record/record_io.h"
#include "common/model/user/line_up.h"
#include "common/systems/pve_orvik/fight_room.h"
#include "common/systems/pve_orvik/pve_orvik_system.h"
#include "common/systems/pve_orvik/top_info.h"
#include "common/world/message.h"

// The messages of the game system "pveorvik": the ladder, on which one fights what absent players have left as their
// defence.

inline constexpr char kPveOrvikSystemName[] = "pveorvik";

// The player's own place.
struct SPveOrvikInfo {
    bool Serialize(qo_lib::QoPacket& packet) {
        return !(packet << power << rank << bestRank << attack << defence).IsError();
    }

    int32_t power = 0;  // of the player's defence
    int32_t rank = 0;
    int32_t bestRank = 0;
    LineUp attack = kEmptyLineUp;
    LineUp defence = kEmptyLineUp;
};

// The opponents; null for none.
struct SPveOrvikOpponents {
    bool Serialize(qo_lib::QoPacket& packet) {
        for (std::shared_ptr<PveOrvikTopInfo>& opponent : opponents) {
            if (SerializePresence(packet, opponent != nullptr)) {
                Made(opponent)._SerializeBaseDB(packet);
                opponent->_SerializeSelfHero(packet);
            } else {
                opponent = nullptr;
            }
        }
        return !packet.IsError();
    }

    std::array<std::shared_ptr<PveOrvikTopInfo>, 3> opponents;
};

struct SPveOrvikFights {
    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << fights << bought << coolDownEnd).IsError(); }

    int8_t fights = 0;  // today
    int8_t bought = 0;
    uint32_t coolDownEnd = 0;  // in server time
};

// The best players, or none when the client already has them.
struct SPveOrvikRanking {
    static constexpr size_t kSize = 20;

    bool Serialize(qo_lib::QoPacket& packet) {
        if (!SerializePresence(packet, hasPlayers)) return !packet.IsError();
        hasPlayers = true;
        SerializeList<uint8_t>(packet, players, [&packet](PveOrvikTopInfo& player) {
            player._SerializeBaseDB(packet);
            player._SerializeSelfHero(packet);
        });
        return !packet.IsError();
    }

    bool hasPlayers = false;
    std::vector<PveOrvikTopInfo> players;
};

struct SPveOrvikNewBest {
    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << oldRank << newRank << diamonds).IsError(); }

    int32_t oldRank = 0;  // 0 for no news
    int32_t newRank = 0;
    int32_t diamonds = 0;  // the reward for it
};

// The latest fights, read into the player's record.
using SPveOrvikReports = Form<&PveOrvikTopInfo::_SerializeFightInfo>;

namespace s2c_pve_orvik {
template <class... Fields>
using Message = SystemMessage<kPveOrvikSystemName, Fields...>;

constexpr Message<SPveOrvikInfo> kInfo{101};
constexpr Message<SPveOrvikOpponents> kOpponents{102};
constexpr Message<PveOrvikError> kHallEntered{103};
constexpr Message<SPveOrvikFights> kFights{104};
constexpr Message<PveOrvikError> kSearched{105};
constexpr Message<PveOrvikError> kFightBought{106};
constexpr Message<PveOrvikError> kCoolDownEnded{107};
constexpr Message<PveOrvikError> kFightBegun{108};  // when all is well, the map comes next
constexpr Message<PveOrvikFightRoom::EResult> kResult{109};
constexpr Message<PveOrvikFightRoom::EState> kFightState{110};
constexpr Message<SPveOrvikReports> kReports{111};
constexpr Message<> kDefenceSet{112};
constexpr Message<SPveOrvikRanking> kRanking{113};
constexpr Message<SPveOrvikNewBest> kNewBest{114};
}  // namespace s2c_pve_orvik

namespace c2s_pve_orvik {
template <class... Fields>
using Request = SystemRequest<kPveOrvikSystemName, Fields...>;

constexpr Request<> kEnterHall{101, s2c_pve_orvik::kHallEntered};
constexpr Request<> kSearch{102, s2c_pve_orvik::kSearched};
constexpr Request<> kBuyFight{103, s2c_pve_orvik::kFightBought};
constexpr Request<> kEndCoolDown{104, s2c_pve_orvik::kCoolDownEnded};
// place among those found, the opponent's rank, line-up
constexpr Request<uint8_t, int32_t, LineUp> kFight{105, s2c_pve_orvik::kFightBegun};
constexpr Request<> kLeaveFight{106};
constexpr Request<> kGetReports{107, s2c_pve_orvik::kReports};
constexpr Request<LineUp> kSetDefence{108, s2c_pve_orvik::kDefenceSet};
constexpr Request<> kGetRanking{109, s2c_pve_orvik::kRanking};
}  // namespace c2s_pve_orvik
