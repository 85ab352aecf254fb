#pragma once

#include <array>
#include <cstdint>
#include <string>

namespace qo_lib {
class QoPacket;
}

constexpr int kCamps = 3;

enum ECampSkill : int {  // in campWarSkill.csv
    kCampReinforcements = 1,
    kCampSabotage = 2,
    kCampCallToArms = 3,
    kCampTruce = 4,
    kCampSiege = 5,
};

// The income from a city: an amount for each reward type of campWar.csv.
struct SCampWarIncome {
    uint32_t& Of(uint8_t rewardType) { return rewardType == 3 ? feats : rewardType == 1 ? diamonds : gold; }
    bool Serialize(qo_lib::QoPacket& packet);

    uint32_t feats = 0;
    uint32_t diamonds = 0;
    uint32_t gold = 0;
};

// One camp of the camp war.
struct CampWarCampData {
    static constexpr int kSkills = 6;  // by their ids; 0 is none

    bool Serialize(qo_lib::QoPacket& packet);

    SCampWarIncome today;  // what its cities have brought, shared out tomorrow
    uint32_t contributionToday = 0;
    uint32_t contributionYesterday = 0;
    SCampWarIncome yesterday;
    uint32_t resources = 0;  // for its skills
    uint32_t banquetDay = 0;
    uint32_t banquetTime = 0;
    uint32_t spare = 0;
    uint32_t skillEndTime = 0;  // while its teams are stronger
    std::array<uint32_t, kSkills> coolDownEnds{};
};

// A player's share of what the camp has earned, according to the player's contribution. Never 0 while there is
// something to share.
uint32_t GetCampShare(uint32_t pool, uint32_t own, uint32_t all);
SCampWarIncome GetCampShare(const SCampWarIncome& pools, uint32_t own, uint32_t all);

// An event of the war, by which its players remember it.
struct CampWarBigThing {
    bool Serialize(qo_lib::QoPacket& packet);

    uint32_t number = 0;  // counts up
    uint32_t time = 0;
    std::string text;
};

// The servers don't know their players' languages. So an event's text is sent as a key with the values for its gaps:
// "CAMP_EVENT_CITY_DECREE|Leona|1|3|10" contains a player, the player's camp, a decree and a city. 0 means none.
std::string PackCampEvent(const char* key, std::string name, uint8_t camp, int skill, int cityId);
std::string TellCampEvent(const std::string& text);  // in this device's language; any other text stays as it is

// A row of a camp's ranking. The id is 0 in an empty one.
struct CampWarTop10 {
    static constexpr int kRows = 10;

    bool Serialize(qo_lib::QoPacket& packet);

    uint32_t id = 0;
    uint32_t feats = 0;
    uint8_t post = 0;
    std::string name;
};
