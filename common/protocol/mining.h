#pragma once

#include <cstdint>

#include "common/model/user/line_up.h"
#include "common/systems/hero/sent_hero.h"
#include "common/systems/mining/family_mines.h"
#include "common/systems/mining/mining_system.h"
#include "common/systems/mining/user_mining.h"
#include "common/systems/mining/war_phase.h"
#include "common/world/message.h"

// The messages of the game system "mining". Mines are named by their ids, family mines by their places from 0 to 4 and
// their defenders by the ids of their roles.

inline constexpr char kMiningSystemName[] = "mining";

// Parts of a CUserMiningInfo, read into such a record.
using SMines = Form<&CUserMiningInfo::SerializeMining>;
using SPlunders = Form<&CUserMiningInfo::SerializePlunder>;
using SSelfPlunder = Form<&CUserMiningInfo::SerializeSelfPlunder>;

// The reports of one raid on the player's mines, read into the player's record.
struct SPlunderFights {
    CUserMiningInfo& mining;
    uint32_t plunderId = 0;

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << plunderId;
        return mining.SerializePlunderFight(packet, plunderId);
    }
};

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
    EMiningError code = kMiningOk;
    int16_t diamonds = 0;
    int32_t amount = 0;
    int32_t itemId = 0;
    uint8_t kind = CGsMiningInfoOne::kGold;

    bool Serialize(qo_lib::QoPacket& packet) {
        return !(packet << code << diamonds << amount << itemId << kind).IsError();
    }
};

// All family mines with the families that have applied for them, read into the mines that the client knows.
struct SFamilyMines {
    CFamilyMines& mines;
    EWarPhase phase{};

    bool Serialize(qo_lib::QoPacket& packet) { return mines.SerializeFamilyList(packet, phase); }
};

// How the application for a mine has ended. With kMiningOk the mine's applications follow, read in the same way.
struct SMineApplied {
    CFamilyMines& mines;
    EMiningError code = kMiningOk;
    int32_t place = -1;

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << code << place;
        if (code != kMiningOk) return !packet.IsError();
        CFamilyMiningInfo unknown;
        CFamilyMiningInfo* mine = mines.Find(place);
        return (mine ? *mine : unknown).SerializeApplications(packet);
    }
};

// A defender as an opponent, with the heroes to fight against.
struct SMineOpponent {
    CFamilyMiningHeroInfo defender;

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << defender.memberId;
        return defender.SerializeFriend(packet) && defender.SerializeEnemy(packet);
    }
};

// A defender from the player's own family.
struct SMineDefence {
    CFamilyMiningHeroInfo defender;

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << defender.memberId;
        return defender.SerializeSlots(packet) && defender.SerializeFriend(packet);
    }
};

namespace s2c_mining {
template <class... Fields>
using Message = SystemMessage<kMiningSystemName, Fields...>;

constexpr Message<SMines> kMines{101};
constexpr Message<SMines> kHallEntered{102};
constexpr Message<SPlunders> kPlunderList{103};
constexpr Message<Form<&SPlunderFights::Serialize>> kPlunderFights{104};
constexpr Message<EMiningError> kMineOpened{105};
constexpr Message<EMiningError> kHeroesChanged{106};
constexpr Message<bool> kFound{107};  // whether there is a mine to raid, which kPlunder has brought
constexpr Message<SSelfPlunder> kPlunder{108};
constexpr Message<CSelfPlunderInfo::Reward> kPlunderReward{109};  // that waits to be collected
constexpr Message<EMiningError> kPlunderFought{110};
constexpr Message<SMineYield> kMineCollected{111};
constexpr Message<> kPlunderCollected{112};
constexpr Message<EMiningError> kPlundersBought{113};
constexpr Message<int16_t, int16_t> kPlundersLeft{114};  // left today, purchases
constexpr Message<Form<&SFamilyMines::Serialize>> kFamilyMines{115};
// place, its defenders, those of them that the player's family still has to beat
constexpr Message<int32_t, Rows<int16_t, CFamilyMiningHeroInfo>, Rows<int16_t, uint64_t>> kDefenders{116};
constexpr Message<Form<&SMineApplied::Serialize>> kApplied{117};
constexpr Message<SMineOpponent> kEnemy{118};
constexpr Message<Result<EMiningError, SSentFighters>> kFamilyFightStarted{119};
constexpr Message<int32_t, Rows<int16_t, CFamilyMiningHeroInfo>> kDefenceSet{120};  // place, its defenders
constexpr Message<SMineDefence> kDefence{121};
constexpr Message<EMiningError> kDayRewardTaken{122};
constexpr Message<uint32_t, uint32_t> kOwnFamilyWar{123};  // end of the cool-down, day of the last reward
constexpr Message<Result<EMiningError, SSentFighters>> kFightEntered{124};
}  // namespace s2c_mining

namespace c2s_mining {
template <class... Fields>
using Request = SystemRequest<kMiningSystemName, Fields...>;

constexpr Request<> kEnterHall{101, s2c_mining::kHallEntered};
constexpr Request<> kUpdateHall{101};  // the same request, but nobody waits for the reply
constexpr Request<> kGetPlunderList{102, s2c_mining::kPlunderList};
constexpr Request<uint32_t> kGetPlunderFights{103, s2c_mining::kPlunderFights};       // plunder
constexpr Request<uint8_t, uint8_t, LineUp> kOpenMine{104, s2c_mining::kMineOpened};  // kind, level index, heroes
constexpr Request<uint32_t, LineUp> kChangeHeroes{105, s2c_mining::kHeroesChanged};   // mine, heroes
constexpr Request<> kSearch{106, s2c_mining::kFound};
constexpr Request<SPlunderFought> kPlunderFought{107, s2c_mining::kPlunderFought, kUntilAnswered};
constexpr Request<uint32_t> kCollectMine{108, s2c_mining::kMineCollected};  // mine
constexpr Request<> kCollectPlunder{109};
constexpr Request<> kBuyPlunders{110, s2c_mining::kPlundersBought};
constexpr Request<> kGetFamilyMines{111};
constexpr Request<int32_t> kGetDefenders{112, s2c_mining::kDefenders};    // place
constexpr Request<int32_t> kApply{113, s2c_mining::kApplied};             // place
constexpr Request<int32_t, uint64_t> kGetEnemy{114, s2c_mining::kEnemy};  // place, defender
// place, defender, heroes
constexpr Request<int32_t, uint64_t, LineUp> kStartFamilyFight{115, s2c_mining::kFamilyFightStarted};
// won, place, defender
constexpr Request<bool, int32_t, uint64_t> kFamilyFought{116, s2c_mining::kDefenders, kUntilAnswered};
constexpr Request<int32_t, LineUp> kSetDefence{117, s2c_mining::kDefenceSet};  // place, heroes
constexpr Request<int32_t, uint64_t> kGetDefence{118, s2c_mining::kDefence};   // place, defender
constexpr Request<> kTakeDayReward{119, s2c_mining::kDayRewardTaken};
constexpr Request<LineUp> kEnterFight{120, s2c_mining::kFightEntered};
}  // namespace c2s_mining
