#pragma once

#include <cstdint>
#include <vector>

#include "common/model/record/record_io.h"
#include "common/model/reward.h"
#include "common/systems/hero/sent_hero.h"
#include "common/systems/tower/tower_system.h"
#include "common/systems/tower/user_tower.h"
#include "common/world/message.h"

// The messages of the game system "babel": the tower. Most carry a part of the player's climb, which both ends have.

using STowerHeroes = Form<&CBabelHeroInfo::SerializeHeroDB>;
using STowerLineUp = Form<&CBabelHeroInfo::SerializeHeroIndexDB>;
using STowerEnemies = Form<&CBabelHeroInfo::SerializeEnemy>;
using STowerEnemyStates = Form<&CBabelHeroInfo::SerializeEnemyInfoDB>;

// The hired hero, for a client that has lost its copy.
struct STowerHiredHero {
    bool Serialize(qo_lib::QoPacket& packet) {
        if (!SerializePresence(packet, hero.Get() != nullptr)) return !packet.IsError();
        uint16_t unused = 0;
        return hero.SerializeDatabase(packet << unused);
    }

    COwnedNpc hero;
};

// What a fast climb has brought.
struct STowerClimb {
    bool Serialize(qo_lib::QoPacket& packet) {
        packet << gold << patches;
        for (std::vector<SReward>* list : {&potions, &items}) {
            SerializeList<uint8_t>(packet, *list, [&packet](SReward& item) { packet << item.code << item.count; });
        }
        return !packet.IsError();
    }

    int32_t gold = 0;
    int32_t patches = 0;
    std::vector<SReward> potions;  // in place of the heroes' experience
    std::vector<SReward> items;    // of the chests
};

namespace s2c_tower {
template <class... Fields>
using Message = SystemMessage<kTowerSystemName, Fields...>;

constexpr Message<STowerHeroes, STowerLineUp> kHeroes{101};
constexpr Message<STowerEnemies> kEnemies{102};
constexpr Message<STowerEnemyStates> kEnemyStates{103};
constexpr Message<uint8_t> kEnded{104};  // 0 when the outcome counts
constexpr Message<> kWasReset{105};
constexpr Message<STowerReward> kChestTaken{106};
constexpr Message<SBabelHeroState> kHireState{107};
constexpr Message<CBabelHeroInfo::Hire, STowerHiredHero> kHire{108};
constexpr Message<uint8_t> kFastClimbs{109};  // those of today
constexpr Message<Result<BabelError, STowerClimb>> kClimbedFast{110};
constexpr Message<SSentFighters> kEntered{111};
}  // namespace s2c_tower

namespace c2s_tower {
template <class... Fields>
using Request = SystemRequest<kTowerSystemName, Fields...>;

constexpr Request<LineUp> kSaveLineUp{101};  // empty where the hired hero stands
constexpr Request<> kTakeChest{102};
constexpr Request<> kReset{103, s2c_tower::kWasReset, ERefusal::kByMessage};
constexpr Request<STowerEnd> kEnd{104};
constexpr Request<CBabelHeroInfo::Hire> kSaveHire{105};
constexpr Request<CBabelHeroInfo::SHiredData, int32_t> kSaveHiredHero{106};  // the hero, its power
constexpr Request<> kClimbFast{107, s2c_tower::kClimbedFast};
constexpr Request<> kEnter{108, s2c_tower::kEntered, ERefusal::kByMessage};
}  // namespace c2s_tower
