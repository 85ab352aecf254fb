#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

#include "common/model/record/record_io.h"
#include "common/model/user/line_up.h"
#include "common/systems/pve_orvik/top_info.h"
#include "common/world/wire.h"

// The commands of the game system "pveorvik": the ladder, on which one fights what absent players have left as their
// defence. A code is a PveOrvikError, and a line-up is five roster slots as int32, with -1 for none.

constexpr char kPveOrvikSystemName[] = "pveorvik";

namespace c2s_pve_orvik {
enum Id : int16_t {
    kEnterHall = 101,
    kSearch = 102,
    kBuyFight = 103,
    kEndCoolDown = 104,
    kFight = 105,  // byte place among those found, int32 the opponent's rank, line-up
    kLeaveFight = 106,
    kGetReports = 107,
    kSetDefence = 108,  // line-up
    kGetRanking = 109,
};
constexpr const char* SystemOf(Id) {
    return kPveOrvikSystemName;
}
}  // namespace c2s_pve_orvik

namespace s2c_pve_orvik {
enum Id : int16_t {
    kInfo = 101,           // SPveOrvikInfo
    kOpponents = 102,      // SPveOrvikOpponents
    kHallEntered = 103,    // byte code
    kFights = 104,         // SPveOrvikFights
    kSearched = 105,       // byte code
    kFightBought = 106,    // byte code
    kCoolDownEnded = 107,  // byte code
    kFightBegun = 108,     // byte code; with 0 the map follows
    kResult = 109,         // byte PveOrvikFightRoom::EResult
    kFightState = 110,     // byte PveOrvikFightRoom::EState
    kReports = 111,        // PveOrvikTopInfo::_SerializeFightInfo
    kDefenceSet = 112,
    kRanking = 113,  // SPveOrvikRanking
    kNewBest = 114,  // SPveOrvikNewBest
};
constexpr const char* SystemOf(Id) {
    return kPveOrvikSystemName;
}
}  // namespace s2c_pve_orvik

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

// The opponents; null for none. Each is preceded by a byte that tells whether there is one.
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

// The best players. Without the flag nothing follows, and the client shows what it has.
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
