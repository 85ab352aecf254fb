#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>

#include "common/model/user/line_up.h"
#include "qo_lib/vertex.h"

class CGameNpc;
class CMap;

// What all fights on the servers have in common: where the fighters stand, and how a hero enters and leaves.

using Stations = std::array<qo_lib::QoVertex3, kLineUpSize>;
// "x,y" five times, separated by "|". None when there are not five, or one has no two numbers; the caller says so.
enum class EStationsFault { kNone, kCount, kNumbers };
EStationsFault ReadStations(const std::string& text, Stations& stations);

// Whether there is the map that a section of game_special.ini names. It logs an error if not.
bool HasArenaMap(const char* section);

// The own heroes of a team without gaps, as these modes send and store them.
LineUp PackLineUp(const SFightTeam& team);

// How much stronger the side of the higher VIP level strikes; 1 for the other.
float GetVipAttackRate(int ownVipLevel, int otherVipLevel);

struct SArenaPlace {
    int8_t side = 0;  // an ESide
    qo_lib::QoVertex3 station;
    uint8_t slot = 1;         // 1 to 5
    uint16_t fixedLevel = 0;  // 0 for the hero's own level
    float attackRate = 1;
    const char* ai = nullptr;  // the kind of AI that controls the hero, such as "clever"; null when a player does
};

// Puts the hero on the map with full health. The hero keeps its master, because the roster finds it by that.
void EnterArena(CGameNpc& fighter, CMap& map, const SArenaPlace& place);
// Takes the hero off the map and restores its state from before the fight. Also works for a hero that hasn't entered.
void LeaveArena(CGameNpc& fighter);
void StopFighters(const CMap& map);  // the fight is over or hasn't begun: nobody acts by themselves
void StartFighters(const CMap& map);
