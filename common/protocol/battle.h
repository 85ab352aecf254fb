#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "common/model/record/record_io.h"
#include "common/model/user/line_up.h"
#include "common/systems/campaign/user_battle.h"
#include "common/world/wire.h"

// The commands of the game system "battle": the campaign. A stage's id travels as an int32.

constexpr char kBattleSystemName[] = "battle";

namespace c2s_battle {
enum Id : int16_t {
    kEnter = 101,         // int32 stage, int32 map type
    kSaveLineUp = 105,    // byte kind, LineUp
    kEnd = 106,           // SBattleEnd
    kSweep = 108,         // int32 stage, byte count
    kBuyPlays = 109,      // int32 stage
    kTakeChest = 110,     // int32 chapter, byte chest
    kSweepExplore = 111,  // int32 stage, int32 count
};
constexpr const char* SystemOf(Id) {
    return kBattleSystemName;
}
}  // namespace c2s_battle

namespace s2c_battle {
enum Id : int16_t {
    kDoubleTime = 101,    // uint32 end of the double experience, in server time
    kEntered = 102,       // SBattleEntry
    kEliteReset = 104,    // byte: the furthest elite stage is forgotten unless it is 0
    kSwept = 108,         // SSweep
    kPlaysBought = 109,   // int32 stage
    kChestTaken = 110,    // int32 chapter, byte chest
    kExploreSwept = 111,  // nothing
};
constexpr const char* SystemOf(Id) {
    return kBattleSystemName;
}
}  // namespace s2c_battle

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
        packet << status;
        if (status != 0 || packet.IsError()) return !packet.IsError();
        packet << stageId << mapType << values;
        for (std::vector<SDropPile>& drops : waveDrops) SerializeList<uint8_t>(packet, drops);
        return !(packet << flag).IsError();
    }

    uint8_t status = 0;  // an EBattleError; the rest follows only for 0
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
