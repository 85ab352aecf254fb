#pragma once

#include <cstdint>

#include "common/model/record/record_io.h"
#include "common/systems/mining/user_mining.h"
#include "common/world/wire.h"

// The commands of the game system "mining". Mines are named by their ids, family mines by their places from 0 to 4 and
// their defenders by the ids of their roles, as uint64. A code is an EMiningError, and what follows it comes with every
// code unless it says otherwise. A line-up is five roster slots as int32, with -1 for none.

constexpr char kMiningSystemName[] = "mining";

namespace c2s_mining {
enum Id : int16_t {
    kEnterHall = 101,
    kGetPlunderList = 102,
    kGetPlunderFights = 103,  // uint32 plunder
    kOpenMine = 104,          // byte kind, byte level index, line-up
    kChangeHeroes = 105,      // uint32 mine, line-up
    kSearch = 106,
    kPlunderFought = 107,  // SPlunderFought
    kCollectMine = 108,    // uint32 mine
    kCollectPlunder = 109,
    kBuyPlunders = 110,
    kGetFamilyMines = 111,
    kGetDefenders = 112,      // int32 place
    kApply = 113,             // int32 place
    kGetEnemy = 114,          // int32 place, uint64 defender
    kStartFamilyFight = 115,  // int32 place, uint64 defender, line-up
    kFamilyFought = 116,      // bool won, int32 place, uint64 defender
    kSetDefence = 117,        // int32 place, line-up
    kGetDefence = 118,        // int32 place, uint64 defender
    kTakeDayReward = 119,
    kEnterFight = 120,  // line-up
};
constexpr const char* SystemOf(Id) {
    return kMiningSystemName;
}
}  // namespace c2s_mining

namespace s2c_mining {
enum Id : int16_t {
    kMines = 101,               // CUserMiningInfo::SerializeMining
    kHallEntered = 102,         // the same
    kPlunderList = 103,         // CUserMiningInfo::SerializePlunder
    kPlunderFights = 104,       // uint32 plunder, CUserMiningInfo::SerializePlunderFight
    kMineOpened = 105,          // byte code
    kHeroesChanged = 106,       // byte code
    kFound = 107,               // bool: the mine to raid is in 108, which comes first
    kPlunder = 108,             // CUserMiningInfo::SerializeSelfPlunder
    kPlunderReward = 109,       // CSelfPlunderInfo::Reward, which waits to be collected
    kPlunderFought = 110,       // byte code
    kMineCollected = 111,       // SMineYield
    kPlunderCollected = 112,    // nothing
    kPlundersBought = 113,      // byte code
    kPlundersLeft = 114,        // int16 left today, int16 purchases
    kFamilyMines = 115,         // byte phase of the war; then each mine's base form and its applications
    kDefenders = 116,           // int32 place, the mine's members, the alive list of the player's family
    kApplied = 117,             // byte code, int32 place; with 0 the mine's applications
    kEnemy = 118,               // uint64 defender, their friend form and enemy form
    kFamilyFightStarted = 119,  // byte code; with 0 the copies of the player's heroes
    kDefenceSet = 120,          // int32 place, the mine's members
    kDefence = 121,             // uint64 defender, their slots and friend form
    kDayRewardTaken = 122,      // byte code
    kOwnFamilyWar = 123,        // uint32 end of the cool-down, uint32 day of the last reward
    kFightEntered = 124,        // byte code; with 0 the copies of the player's heroes
};
constexpr const char* SystemOf(Id) {
    return kMiningSystemName;
}
}  // namespace s2c_mining

// How a plunder's fight has left both sides, and its report.
struct SPlunderFought {
    SPlunderStates states;
    CSelfPlunderInfo plunder;  // with no more than that report

    bool Serialize(qo_lib::QoPacket& packet) {
        return states.SerializePlunderHero(packet) && plunder.SerializeFight(packet);
    }
};

// What a mine has brought. The item is 0 in a gold mine.
struct SMineYield {
    uint8_t code = 0;
    int16_t diamonds = 0;
    int32_t amount = 0;
    int32_t itemId = 0;
    uint8_t kind = CGsMiningInfoOne::kGold;

    bool Serialize(qo_lib::QoPacket& packet) {
        return !(packet << code << diamonds << amount << itemId << kind).IsError();
    }
};
