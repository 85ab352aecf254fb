/*
 * Holds the forms of a camp's data, divides its income among its players, and turns war events
 * into text. PackCampEvent joins five parts with "|"; TellCampEvent splits them again, finds the
 * names of camp, skill and city in the tables and fills the format that belongs to the key. Both
 * must agree on the number and order of the parts.
 */
#include "common/systems/camp_war/camp_war_camp.h"

#include <algorithm>
#include <cstdlib>
#include <vector>

#include "common/data/camp_war_tables.h"
#include "common/data/columns.h"
#include "common/data/language.h"
#include "common/model/record/record_io.h"

using qo_lib::QoPacket;

namespace {

constexpr char kEventKeys[] = "CAMP_EVENT_";

std::string CityName(int cityId) {
    for (const SCampWarCityInfo* city : ResGetAllCampWarCity()) {
        if (city->id == cityId) return city->name;
    }
    return "";
}

}  // namespace

bool SCampWarIncome::Serialize(QoPacket& packet) {
    return !(packet << feats << diamonds << gold).IsError();
}

bool CampWarCampData::Serialize(QoPacket& packet) {
    today.Serialize(packet);
    packet << contributionToday << contributionYesterday;
    yesterday.Serialize(packet);
    packet << resources << banquetDay << banquetTime << spare << skillEndTime;
    // The count lets both ends know different numbers of skills. From a sender with 8, the last
    // two go into surplus and are dropped; one with 4 leaves the last two entries here unchanged.
    uint8_t count = kSkills;
    packet << count;
    for (int skill = 0; skill < count; ++skill) {
        uint32_t surplus = 0;
        packet << (skill < kSkills ? coolDownEnds[skill] : surplus);
    }
    return !packet.IsError();
}

uint32_t GetCampShare(uint32_t pool, uint32_t own, uint32_t all) {
    if (pool == 0 || own == 0 || all == 0) return 0;
    // The product needs 64 bits. A pool of 1000 with 3 of 7 gives 428; a pool of 10 with 1 of 100
    // would give 0 and is raised to 1. Limiting own to all keeps a share within the pool.
    return static_cast<uint32_t>(std::max<uint64_t>(uint64_t{pool} * std::min(own, all) / all, 1));
}

SCampWarIncome GetCampShare(const SCampWarIncome& pools, uint32_t own, uint32_t all) {
    return {GetCampShare(pools.feats, own, all), GetCampShare(pools.diamonds, own, all),
            GetCampShare(pools.gold, own, all)};
}

bool CampWarBigThing::Serialize(QoPacket& packet) {
    return !(packet << number << time << text).IsError();
}

// Events are shown with markup, so a player's name must not contain any.
std::string PackCampEvent(const char* key, std::string name, uint8_t camp, int skill, int cityId) {
    std::replace_if(
        name.begin(), name.end(), [](char letter) { return letter == '#' || letter == '|' || letter == ';'; }, ' ');
    return FormatText("%s|%s|%d|%d|%d", key, name, camp, skill, cityId);
}

std::string TellCampEvent(const std::string& text) {
    const std::vector<std::string> parts = SplitList<std::string>(text, "|");
    // A search backwards from position 0 can match only at the start, so this tests the prefix.
    if (parts.size() != 5 || parts[0].rfind(kEventKeys, 0) != 0) return text;
    const auto number = [&parts](int place) { return std::atoi(parts[place].c_str()); };
    const int camp = number(2);
    // A camp goes by the name of its main city. The range is checked because the number comes from
    // the text and becomes an index.
    const std::string home = camp >= 1 && camp <= kCamps ? CityName(g_campMain[camp - 1]) : "";
    const SCampWarSkillInfo* skill = ResFindCampWarSkill(number(3));
    const std::string city = CityName(number(4));
    const char* format = LanStringFind(parts[0].c_str());
    // With a skill the format gets four values, without one only three, so the text of a key has
    // to suit its event.
    return skill ? FormatText(format, parts[1], home, skill->name, city) : FormatText(format, parts[1], home, city);
}

bool CampWarTop10::Serialize(QoPacket& packet) {
    return !(packet << id << feats << post << name).IsError();
}
