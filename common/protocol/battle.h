#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "common/model/map/map.h"
#include "common/model/user/line_up.h"
#include "common/systems/campaign/battle_system.h"
#include "common/systems/campaign/user_battle.h"
#include "common/world/message.h"

// The messages of the game system "battle": the campaign. A stage and a chapter are named by their ids.

inline constexpr char kBattleSystemName[] = "battle";

// Only wins are told.
struct SBattleEnd {
    bool Serialize(qo_lib::QoPacket& packet) {
        return !(packet << won << stageId << stars << flag << mapType).IsError();
    }

    bool won = true;
    int32_t stageId = 0;
    uint8_t stars = 0;
    bool flag = false;
    int32_t mapType = 0;
};

struct SDropPile {
    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << itemId << count).IsError(); }

    int32_t itemId = 0;
    uint8_t count = 0;
};

struct SBattleEntry {
    enum EValue { kGold, kHeroExp, kUserExp };

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << stageId << mapType << values;
        for (std::vector<SDropPile>& drops : waveDrops) SerializeList<uint8_t>(packet, drops);
        return !(packet << flag).IsError();
    }

    int32_t stageId = 0;
    int32_t mapType = 0;
    std::array<int32_t, 3> values{};  // what a win is worth, by EValue
    std::array<std::vector<SDropPile>, 3> waveDrops;
    bool flag = false;
};

struct SSweep {
    struct SRow {
        bool Serialize(qo_lib::QoPacket& packet) {
            packet << gold << userExp;
            SerializeList<uint8_t>(packet, items);
            return !(packet << unused).IsError();
        }

        int32_t gold = 0;
        int32_t userExp = 0;
        std::vector<SDropPile> items;
        uint8_t unused = 0;
    };

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << stageId;
        SerializeList<uint8_t>(packet, rows);
        SerializeList<uint8_t>(packet, extras);
        return !packet.IsError();
    }

    int32_t stageId = 0;
    std::vector<SRow> rows;  // one for each play
    std::vector<SDropPile> extras;
};

namespace s2c_battle {
template <class... Fields>
using Message = SystemMessage<kBattleSystemName, Fields...>;

constexpr Message<uint32_t> kDoubleTime{101};  // end of the double experience, in server time
constexpr Message<Result<EBattleError, SBattleEntry>> kEntered{102};
constexpr Message<uint8_t> kEliteReset{104};  // the furthest elite stage is forgotten unless it is 0
constexpr Message<SSweep> kSwept{108};
constexpr Message<int32_t> kPlaysBought{109};          // stage
constexpr Message<int32_t, uint8_t> kChestTaken{110};  // chapter, chest
constexpr Message<> kExploreSwept{111};
}  // namespace s2c_battle

namespace c2s_battle {
template <class... Fields>
using Request = SystemRequest<kBattleSystemName, Fields...>;

constexpr Request<int32_t, int32_t> kEnter{101, s2c_battle::kEntered};  // stage, EMapType
constexpr Request<EMapType, LineUp> kSaveLineUp{105};
constexpr Request<SBattleEnd> kEnd{106};
constexpr Request<int32_t, uint8_t> kSweep{108};                                                     // stage, count
constexpr Request<int32_t> kBuyPlays{109, s2c_battle::kPlaysBought, ERefusal::kByMessage};           // stage
constexpr Request<int32_t, uint8_t> kTakeChest{110, s2c_battle::kChestTaken, ERefusal::kByMessage};  // chapter, chest
constexpr Request<int32_t, int32_t> kSweepExplore{111, s2c_battle::kExploreSwept};                   // stage, count
}  // namespace c2s_battle
