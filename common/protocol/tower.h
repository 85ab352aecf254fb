#pragma once

#include <cstdint>
#include <vector>

#include "common/model/record/record_io.h"
#include "common/model/reward.h"
#include "common/systems/tower/tower_system.h"
#include "common/systems/tower/user_tower.h"
#include "common/world/wire.h"

// The commands of the game system "babel": the tower. Most carry a form of CBabelHeroInfo, which is named here.

namespace c2s_tower {
enum Id : int16_t {
    kSaveLineUp = 101,  // LineUp of roster slots; empty where the hired hero stands
    kTakeChest = 102,
    kReset = 103,
    kEnd = 104,            // STowerEnd
    kSaveHire = 105,       // SerializeGarrison
    kSaveHiredHero = 106,  // SaveGarrisonHero, int32 combat value
    kClimbFast = 107,
    kEnter = 108,
};
constexpr const char* SystemOf(Id) {
    return kTowerSystemName;
}
}  // namespace c2s_tower

namespace s2c_tower {
enum Id : int16_t {
    kHeroes = 101,       // SerializeHeroDB, SerializeHeroIndexDB
    kEnemies = 102,      // SerializeEnemy
    kEnemyStates = 103,  // SerializeEnemyInfoDB
    kEnded = 104,        // byte: 0 when the outcome counts
    kWasReset = 105,
    kChestTaken = 106,   // STowerReward
    kHireState = 107,    // SBabelHeroState
    kHire = 108,         // SerializeGarrison, STowerHiredHero
    kFastClimbs = 109,   // byte: those of today
    kClimbedFast = 110,  // STowerClimb
    kEntered = 111,      // ReserialozeFightHero
};
constexpr const char* SystemOf(Id) {
    return kTowerSystemName;
}
}  // namespace s2c_tower

// The hired hero, for a client that has lost its copy.
struct STowerHiredHero {
    bool Serialize(qo_lib::QoPacket& packet) {
        if (!SerializePresence(packet, hero.Get() != nullptr)) return !packet.IsError();
        uint16_t unused = 0;
        return hero.SerializeDatabase(packet << unused);
    }

    COwnedNpc hero;
};

// What a fast climb has brought, or why there was none.
struct STowerClimb {
    bool Serialize(qo_lib::QoPacket& packet) {
        packet << error;
        if (error != kBabelOk) return !packet.IsError();
        packet << gold << patches;
        for (std::vector<SReward>* list : {&potions, &items}) {
            SerializeList<uint8_t>(packet, *list, [&packet](SReward& item) { packet << item.code << item.count; });
        }
        return !packet.IsError();
    }

    uint8_t error = kBabelOk;  // a BabelError
    int32_t gold = 0;
    int32_t patches = 0;
    std::vector<SReward> potions;  // in place of the heroes' experience
    std::vector<SReward> items;    // of the chests
};
