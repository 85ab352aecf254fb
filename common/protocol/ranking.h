#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/model/record/record_io.h"
#include "common/model/user/shown_team.h"
#include "common/protocol/misc.h"
#include "common/world/wire.h"

// The rankings. Their commands belong to the game system "misc".

enum ERanking : uint8_t {
    kLevelRanking = 1,
    kFamilyRanking = 2,
    kOrvikRanking = 3,
    kTowerRanking = 4,
    kTotalCombatRanking = 5,
    kBestCombatRanking = 6,
};
constexpr size_t kRankingSize = 50;

namespace c2s_ranking {
enum Id : int16_t {
    kGetTop = 116,  // byte ERanking
};
constexpr const char* SystemOf(Id) {
    return kMiscSystemName;
}
}  // namespace c2s_ranking

namespace s2c_ranking {
enum Id : int16_t {
    kOwnRank = 113,  // byte ERanking, int32 the player's own rank, 0 for none. It comes behind the list
    kLevel = 114,    // STopList
    kFamily = 115,   // SFamilyTopList
    kOrvik = 116,    // STopList, and so are the rest
    kTotalCombat = 120,
    kBestCombat = 121,
    kTower = 122,
};
constexpr const char* SystemOf(Id) {
    return kMiscSystemName;
}
}  // namespace s2c_ranking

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

template <class Entry>
struct SRankingList {
    bool Serialize(qo_lib::QoPacket& packet) {
        SerializeList<int16_t>(packet, entries);
        return !packet.IsError();
    }

    std::vector<Entry> entries;
};
using STopList = SRankingList<STopDataInfo>;
using SFamilyTopList = SRankingList<SFamilyTopInfo>;
