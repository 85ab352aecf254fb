#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "common/model/user/line_up.h"
#include "common/systems/camp_war/camp_war_camp.h"
#include "common/systems/camp_war/camp_war_city.h"
#include "common/systems/camp_war/camp_war_system.h"
#include "common/systems/camp_war/camp_war_user.h"
#include "common/world/message.h"

// The messages of the game system "campwar". Cities, skills and heroes are named by the ids of their tables. The
// requests about "the city" mean the one that was opened last. Any request may be refused by a kTeamSent with an
// error.

inline constexpr char kCampWarSystemName[] = "campwar";

enum ECampCure : uint8_t { kCureForGold = 1, kCureForDiamonds = 2, kCureForItems = 3 };

// The wounded heroes that a player pays for, by their npc ids.
struct SCampCure {
    bool Serialize(qo_lib::QoPacket& packet) {
        uint8_t count = static_cast<uint8_t>(heroes.size());
        packet << payment << count;
        heroes.resize(count);
        for (int32_t& hero : heroes) packet << hero;
        return !packet.IsError();
    }

    ECampCure payment = kCureForGold;
    std::vector<int32_t> heroes;  // at most 255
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
    ESide side = kToDefend;
    int32_t boosts = 0;  // none are offered
    LineUp heroes = kEmptyLineUp;
    std::vector<int32_t> way;  // from the capital on, without the city itself
};

// What everybody on the map sees of a city.
struct SCampWarCityState {
    int32_t cityId = 0;
    CampWarCityBase city;

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << cityId;
        city.SerializeBase(packet);
        return !(packet << city.state).IsError();
    }
};

// What a player sees who has opened a city.
inline bool SerializeOpenCity(qo_lib::QoPacket& packet, CampWarCityRecord& city) {
    city.SerializeBase(packet);
    city.SerializeTeam(packet);
    return !(packet << city.safeUntil).IsError();
}

// The player's own record with all heroes and teams.
inline bool SerializeOwnHeroes(qo_lib::QoPacket& packet, CampWarUserData& record) {
    constexpr int kForm = 5;
    record.Serialize(packet, kForm);
    return record.SerializeHero(packet);
}

// The best players of each camp.
using CampWarRankings = std::array<Rows<uint8_t, CampWarTop10>, kCamps>;

namespace s2c_camp_war {
template <class... Fields>
using Message = SystemMessage<kCampWarSystemName, Fields...>;

constexpr Message<uint8_t, int32_t, uint8_t> kOwn{101};  // camp, fights, post
constexpr Message<Rows<int16_t, SCampWarCityState>> kOpened{102};
constexpr Message<uint8_t> kJoined{103};      // camp
constexpr Message<int32_t> kCityOpened{104};  // city
constexpr Message<> kWatching{105};
constexpr Message<int32_t, CampWarCampData> kCamp{106};  // its capital
constexpr Message<Form<&SerializeOwnHeroes>> kOwnHeroes{107};
constexpr Message<> kRewardTaken{108};
constexpr Message<CampWarError> kTeamSent{109};
constexpr Message<> kTeamCalledBack{110};
constexpr Message<int32_t, int32_t, Form<&SerializeOpenCity>> kCity{111};  // city, number of the player's teams there
constexpr Message<SCampWarCityState> kCityChanged{112};
constexpr Message<Form<&CampWarCityRecord::SerializeFightInfo>> kFight{113};  // in the city that the player watches
constexpr Message<> kCureOpened{114};
constexpr Message<> kCured{115};
constexpr Message<> kDefenceOpened{116};
constexpr Message<> kCapitalOpened{117};
constexpr Message<int32_t, Rows<uint8_t, CampWarBigThing>> kEvents{118};  // number of the newest
constexpr Message<CampWarRankings> kRankings{119};
constexpr Message<> kWeekRewardTaken{120};
constexpr Message<> kCampLeft{121};
constexpr Message<> kWorshipped{122};
constexpr Message<> kBanquetOpened{123};
constexpr Message<std::array<uint32_t, 2>> kEaten{124};  // days of the last meals: for stamina, for strength
constexpr Message<uint8_t> kDonated{125};                // donations today
constexpr Message<> kCourtOpened{126};
constexpr Message<uint32_t> kResources{127};
constexpr Message<uint8_t> kSkillUsed{128};               // a CampWarError
constexpr Message<int32_t, uint32_t> kSkillNoticed{129};  // city, end time
}  // namespace s2c_camp_war

namespace c2s_camp_war {
template <class... Fields>
using Request = SystemRequest<kCampWarSystemName, Fields...>;

constexpr Request<> kOpen{101, s2c_camp_war::kOpened};
constexpr Request<> kClose{102};
constexpr Request<uint8_t> kJoin{103, s2c_camp_war::kJoined};          // camp; 0 for any
constexpr Request<int32_t> kOpenCity{104, s2c_camp_war::kCityOpened};  // city
constexpr Request<int32_t> kUpdateCity{104};                           // the same, but the player doesn't wait
constexpr Request<> kCloseCity{105};
constexpr Request<> kWatch{106, s2c_camp_war::kWatching};
constexpr Request<> kUnwatch{107};
constexpr Request<> kTakeReward{108, s2c_camp_war::kRewardTaken};
constexpr Request<SCampWarTeam> kSendTeam{109, s2c_camp_war::kTeamSent};
// city, the team's serial number; 0: all of the player's teams there
constexpr Request<int32_t, int32_t> kCallBackTeam{110, s2c_camp_war::kTeamCalledBack};
constexpr Request<> kOpenCure{111, s2c_camp_war::kCureOpened};
constexpr Request<SCampCure> kCure{112, s2c_camp_war::kCured};
constexpr Request<> kOpenDefence{113, s2c_camp_war::kDefenceOpened};
constexpr Request<> kOpenCapital{114, s2c_camp_war::kCapitalOpened};
constexpr Request<int32_t> kOpenEvents{115, s2c_camp_war::kEvents};  // number of the newest that the client has
constexpr Request<> kTakeWeekReward{116, s2c_camp_war::kWeekRewardTaken};
constexpr Request<> kLeaveCamp{117, s2c_camp_war::kCampLeft};
constexpr Request<> kWorship{118, s2c_camp_war::kWorshipped};
constexpr Request<> kOpenBanquet{119, s2c_camp_war::kBanquetOpened};
constexpr Request<int32_t> kEat{120, s2c_camp_war::kEaten};       // meal
constexpr Request<int32_t> kDonate{121, s2c_camp_war::kDonated};  // which of the donations
constexpr Request<> kOpenCourt{122, s2c_camp_war::kCourtOpened};
constexpr Request<int32_t, int32_t> kUseSkill{123, s2c_camp_war::kSkillUsed};  // skill, city or 0
}  // namespace c2s_camp_war
