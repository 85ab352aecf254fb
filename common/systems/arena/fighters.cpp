/*
 * Prepares fights on the servers and clears up after them. EnterArena changes a hero's level,
 * side, attack, slot and AI before it puts the hero on the map. LeaveArena works on the same
 * object, so a hero must pass through it before being used elsewhere.
 */
#include "common/systems/arena/fighters.h"

#include <algorithm>

#include "common/battle/ai/ai_object.h"
#include "common/battle/fighters.h"
#include "common/data/columns.h"
#include "common/data/map_table.h"
#include "common/data/resources.h"
#include "common/model/arithmetic.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "qo_lib/ini.h"
#include "qo_lib/log.h"

namespace {

void SwitchAI(const CMap& map, bool isOff) {
    map.ForEachCreature([isOff](const CGameCreature& fighter) {
        // A fighter without AI, such as one that a player controls, isn't affected.
        if (fighter.GetAI()) fighter.GetAI()->switchedOff = isOff;
    });
}

}  // namespace

EStationsFault ReadStations(const std::string& text, Stations& stations) {
    const std::vector<std::string> points = SplitList<std::string>(text, "|");
    if (points.size() != stations.size()) return EStationsFault::kCount;
    for (size_t i = 0; i < points.size(); ++i) {
        const std::vector<float> numbers = SplitList<float>(points[i], ",");
        // Numbers after the second are ignored. On this fault the stations before this one are
        // already overwritten, so the caller can't count on the array's former content.
        if (numbers.size() < 2) return EStationsFault::kNumbers;
        stations[i] = {numbers[0], numbers[1], 0};
    }
    return EStationsFault::kNone;
}

bool HasArenaMap(const char* section) {
    const int mapId = GetSpecialSetting(section, "mapid");
    if (ResFindMapInfo(mapId)) return true;
    qo_lib::qoLog().Error("special.ini %s mapid %d is no map !", section, mapId);
    return false;
}

LineUp PackLineUp(const SFightTeam& team) {
    LineUp packed = kEmptyLineUp;
    // The order stays: 4, -1, 7, -1, 2 becomes 4, 7, 2, followed by the filling of the empty
    // line-up.
    std::copy_if(team.heroes.begin(), team.heroes.end(), packed.begin(), [](int32_t slot) { return slot >= 0; });
    return packed;
}

float GetVipAttackRate(int ownVipLevel, int otherVipLevel) {
    const float step = GetSpecialSetting("pvp", "vip_attack_up");
    // With a step of 0.25, level 5 against 3 gives 1.5, and 3 against 5 gives 1.
    return 1 + static_cast<float>(std::max(ownVipLevel - otherVipLevel, 0)) * step;
}

void EnterArena(CGameNpc& fighter, CMap& map, const SArenaPlace& place) {
    fighter.data.fixedLevel = place.fixedLevel;
    PrepareFighter(fighter, static_cast<ESide>(place.side));
    for (const EAttr attack : {kAttrPhyA, kAttrMagicA, kAttrOrvikA}) {
        SAttrValue& value = fighter.data[attack];
        // The rate multiplies the base that is there instead of setting it: at 1.5 a base of 1000
        // becomes 1500.
        value.SetBase(Truncate(static_cast<double>(value.GetBase()) * place.attackRate));
    }
    fighter.formationSlot = place.slot;
    if (place.ai) {
        fighter.SetAI(place.ai);
    } else {
        fighter.ClearAI();
    }
    fighter.EnterMap(&map, place.station);
}

void LeaveArena(CGameNpc& fighter) {
    fighter.ClearAI();
    fighter.LeaveMap();
    // The fixed level goes before PrepareFighter, as it is set before it on entry, so that the
    // preparation finds the hero's own level.
    fighter.data.fixedLevel = 0;
    fighter.formationSlot = 1;
    PrepareFighter(fighter, kOwnSide);
    fighter.position = {};
}

void StopFighters(const CMap& map) {
    SwitchAI(map, true);
}
void StartFighters(const CMap& map) {
    SwitchAI(map, false);
}
