#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/model/user/shown_team.h"
#include "common/protocol/misc.h"
#include "common/world/message.h"

// The rankings. Their messages belong to the game system "misc".

enum ERanking : uint8_t {
    kLevelRanking = 1,
    kFamilyRanking = 2,
    kOrvikRanking = 3,
    kTowerRanking = 4,
    kTotalCombatRanking = 5,
    kBestCombatRanking = 6,
};
constexpr size_t kRankingSize = 50;

// One of the best players.
struct STopDataInfo {
    void Reset() { *this = {}; }

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << id << name << value << hasLineUp << vipPoints;
        if (hasLineUp == 1) packet << heroes << note;
        return !packet.IsError();
    }

    uint64_t id = 0;  // 0 for an empty place
    std::string name;
    int32_t value = 0;
    uint8_t hasLineUp = 0;
    uint32_t vipPoints = 0;
    ShownTeam heroes;
    std::string note;  // shown with the player's heroes
};

struct SFamilyTopInfo {
    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << id << name << level << exp).IsError(); }

    uint64_t id = 0;
    std::string name;
    uint8_t level = 1;
    int32_t exp = 0;  // of that level
};

using STopList = Rows<int16_t, STopDataInfo>;
using SFamilyTopList = Rows<int16_t, SFamilyTopInfo>;

namespace s2c_ranking {
template <class... Fields>
using Message = SystemMessage<kMiscSystemName, Fields...>;

constexpr Message<ERanking, int32_t> kOwnRank{113};  // ranking, the player's own rank or 0. It comes behind the list
constexpr Message<STopList> kLevel{114};
constexpr Message<SFamilyTopList> kFamily{115};
constexpr Message<STopList> kOrvik{116};
constexpr Message<STopList> kTotalCombat{120};
constexpr Message<STopList> kBestCombat{121};
constexpr Message<STopList> kTower{122};
}  // namespace s2c_ranking

namespace c2s_ranking {
template <class... Fields>
using Request = SystemRequest<kMiscSystemName, Fields...>;

constexpr Request<ERanking> kGetTop{116};
}  // namespace c2s_ranking
