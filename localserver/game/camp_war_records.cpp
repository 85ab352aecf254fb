// How the wars of the areas are stored. A player's team is stored with its heroes in the player's record. The city
// stores its place in the line.

#include <algorithm>
#include <utility>

#include "common/data/camp_war_tables.h"
#include "common/model/record/record_io.h"
#include "localserver/game/camp_war.h"

namespace localserver {
namespace {

using Team = CampWarCityRecord::Team;

// An empty pointer marks an entry that is still to be filled from the packet; for a team that
// exists, its owner and serial are written and the function stops there. The order of the entries
// is the order in the line, so a team's place needs no number of its own.
void SerializeLine(QoPacket& packet, std::vector<Team>& line, std::vector<Team>& army) {
    SerializeList<uint16_t>(packet, line, [&](Team& team) {
        const bool isNew = !team;
        uint64_t ownerId = isNew ? 0 : team->ownerId;
        int32_t serial = isNew ? 0 : team->serial;
        packet << ownerId << serial;
        if (!isNew) return;
        // Owner 0 means a team of the system's army, which has been read before the lines. Such
        // entries take the teams from the front of the army in turn: with owners 0, 77, 0 the
        // first and third entry get the army's first and second team, and 77 gets a team from
        // Made.
        if (ownerId == 0 && !army.empty()) {
            team = army.front();
            army.erase(army.begin());
        }
        Made(team).ownerId = ownerId;
        team->serial = serial;
    });
}

void SerializeCity(QoPacket& packet, CampWarCityData& city) {
    city.SerializeBase(packet);
    packet << city.state << city.safeUntil << city.nextFightTime;
    city.SerializeSysArmy(packet);
    // When reading, the system's teams are moved out of the defenders here, so that the copy below
    // starts without them and the stored line decides where each one stands. When writing, the
    // army stays empty.
    std::vector<Team> army = packet.IsReading() ? std::exchange(city.defenders.teams, {}) : std::vector<Team>();
    std::vector<Team> defenders = city.defenders.teams;
    std::vector<Team> attackers = city.attackers.teams;
    SerializeLine(packet, defenders, army);
    SerializeLine(packet, attackers, army);
    // Both lines must be read before this, as they draw on the same army: the attackers get what
    // the defenders have left of it.
    if (packet.IsReading()) city.SetTeams(std::move(defenders), std::move(attackers));
    packet << city.nextSerial;  // the system's army has counted on
}

}  // namespace

bool WarMember::Serialize(QoPacket& packet) {
    constexpr int kLongestForm = 5;
    packet << record->userId << camp << unpaidMerit << mealPower << mealPowerEnd;
    record->Serialize(packet, kLongestForm);
    return record->SerializeHero(packet);
}

bool AreaWar::Serialize(QoPacket& packet) {
    for (CampWarCampData& camp : camps) packet << camp;
    SerializeList<uint8_t>(packet, things);

    std::vector<int> cityIds;
    for (const auto& city : map.Cities()) cityIds.push_back(city->GetId());
    // Each city is preceded by its id, so that reading finds it by that and not by its position in
    // the map.
    SerializeList<uint16_t>(packet, cityIds, [&](int& cityId) {
        packet << cityId;
        // Takes the data of a city that the map doesn't have. Its bytes must still be read, or the
        // next city would begin in the middle of them.
        CampWarCityData unknown(*ResGetAllCampWarCity().front(), CampWarSystem_Shared()->GetSettings());
        CampWarCityData* city = map.GetCityData(cityId);
        SerializeCity(packet, city ? *city : unknown);  // the table may have lost it since
    });
    return !packet.IsError();
}

}  // namespace localserver
