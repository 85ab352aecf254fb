#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "common/model/user/line_up.h"
#include "common/world/wire.h"

// The commands of the game system "campwar". Cities, skills and heroes travel by the ids of their tables, as int32. The
// requests about "the city" mean the one that was opened last. A refusal of any request is a kTeamSent with a code.

constexpr char kCampWarSystemName[] = "campwar";

enum ECampCure : uint8_t { kCureForGold = 1, kCureForDiamonds = 2, kCureForItems = 3 };

namespace c2s_camp_war {
enum Id : int16_t {
    kOpen = 101,
    kClose = 102,
    kJoin = 103,      // byte camp; 0 for any
    kOpenCity = 104,  // int32 city
    kCloseCity = 105,
    kWatch = 106,
    kUnwatch = 107,
    kTakeReward = 108,
    kSendTeam = 109,      // SCampWarTeam
    kCallBackTeam = 110,  // int32 city, int32 serial; 0: all of the player's teams there
    kOpenCure = 111,
    kCure = 112,  // SCampCure
    kOpenDefence = 113,
    kOpenCapital = 114,
    kOpenEvents = 115,  // int32 number of the newest that the client has
    kTakeWeekReward = 116,
    kLeaveCamp = 117,
    kWorship = 118,
    kOpenBanquet = 119,
    kEat = 120,     // int32 meal
    kDonate = 121,  // int32 which
    kOpenCourt = 122,
    kUseSkill = 123,  // int32 skill, int32 city or 0
};
constexpr const char* SystemOf(Id) {
    return kCampWarSystemName;
}
}  // namespace c2s_camp_war

namespace s2c_camp_war {
enum Id : int16_t {
    kOwn = 101,         // byte camp, int32 fights, byte post
    kOpened = 102,      // int16 count; each: int32 city, CampWarCityData::SerializeBase, byte state
    kJoined = 103,      // byte camp
    kCityOpened = 104,  // int32 city
    kWatching = 105,
    kCamp = 106,       // int32 capital, CampWarCampData
    kOwnHeroes = 107,  // CampWarUserData in form 5, then its heroes
    kRewardTaken = 108,
    kTeamSent = 109,  // int32 CampWarError
    kTeamCalledBack = 110,
    // int32 city, int32 number of the player's teams; SerializeBase, SerializeTeam, uint32 end of the safe time
    kCity = 111,
    kCityChanged = 112,  // int32 city, SerializeBase, byte state
    kFight = 113,        // SerializeFightInfo of the city that the player watches
    kCureOpened = 114,
    kCured = 115,
    kDefenceOpened = 116,
    kCapitalOpened = 117,
    kEvents = 118,    // int32 number of the newest, byte count, CampWarBigThing each
    kRankings = 119,  // for each camp: byte count, CampWarTop10 each
    kWeekRewardTaken = 120,
    kCampLeft = 121,
    kWorshipped = 122,
    kBanquetOpened = 123,
    kEaten = 124,    // uint32 day of the last meal of either kind
    kDonated = 125,  // byte donations today
    kCourtOpened = 126,
    kResources = 127,     // uint32
    kSkillUsed = 128,     // byte CampWarError
    kSkillNoticed = 129,  // int32 city, uint32 end time
};
constexpr const char* SystemOf(Id) {
    return kCampWarSystemName;
}
}  // namespace s2c_camp_war

// The wounded heroes that a player pays for, by their npc ids.
struct SCampCure {
    bool Serialize(qo_lib::QoPacket& packet) {
        uint8_t count = static_cast<uint8_t>(heroes.size());
        packet << payment << count;
        heroes.resize(count);
        for (int32_t& hero : heroes) packet << hero;
        return !packet.IsError();
    }

    uint8_t payment = kCureForGold;  // ECampCure
    std::vector<int32_t> heroes;     // at most 255
};

// The team that a player sends to the city.
struct SCampWarTeam {
    enum ESide : uint8_t { kToDefend = 1, kToAttack = 2 };

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << cityId << side << boosts;
        for (int32_t& slot : heroes) packet << slot;
        uint8_t length = static_cast<uint8_t>(way.size());
        packet << length;
        way.resize(length);
        for (int32_t& city : way) packet << city;
        return !packet.IsError();
    }

    int32_t cityId = 0;
    uint8_t side = kToDefend;
    int32_t boosts = 0;  // none are offered
    LineUp heroes = kEmptyLineUp;
    std::vector<int32_t> way;  // from the capital on, without the city itself
};
