#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <string>

#include "client/scene/battle/battle_mode.h"
#include "common/model/creature/owned_npc.h"
#include "common/model/user/line_up.h"
#include "common/systems/tower/hero_state.h"

class CGameNpc;
class CMap;

// Starts the fights for which a server sends copies of the player's heroes: in the tower, in the mines and
// against the world boss. The copies are in App()->selfFightHeroes, by place, until the next fight. After the fight the
// mode reads their remaining strength there.
//
//     void CGsBabelMgrClt::RC_EnterFight(CGameUser&, SSentFighters fighters) {
//         if (!std::exchange(m_awaitsFight, false)) return;  // it comes late, or twice
//         CMap* map = BeginModeFight(mapId, kMapTower, "ttt", std::move(fighters.copies));
//         if (!map) return;
//         EnterOwnSide(*map, OwnCopies(), hired, [&](int place) { return StateOf(place); });
//         EnterEnemies(*map, babel.enemies, babel.enemyStates);
//         BeginBattle();
//     }

using CFightCopies = std::array<COwnedNpc, kLineUpSize>;

// Makes the map and shows it, with one of the two backdrops that this section of client_game.ini names. Null, and
// nothing is left of it, when there is no such map or no scene for it.
CMap* BeginModeFight(uint32_t mapId, uint8_t mapType, const char* section, CFightCopies copies);
std::string FindFightSetting(const char* section, const char* key);  // of such a section; empty when it is missing

using FightersByPlace = std::array<CGameNpc*, kLineUpSize>;  // null where nobody stands
FightersByPlace OwnCopies();                                 // in App()->selfFightHeroes

struct SHiredFighter {
    CGameNpc* npc = nullptr;
    int place = -1;
};
// The remaining strength of the fighter at that place after earlier fights, or null for full health. Dead fighters
// don't enter.
using CarriedState = std::function<const SBabelHeroState*(int place)>;

// Sends the player's own fighters and the hired hero to their stations, with the bonuses of their groups. The campaign
// uses it too.
void EnterOwnSide(CMap& map, const FightersByPlace& own, const SHiredFighter& hired = {},
                  const CarriedState& carried = {});
// Enemies from a record, in the state in which the last fight has left them.
void EnterEnemies(CMap& map, const std::array<COwnedNpc, kLineUpSize>& enemies, const EnemyStates& states);
void BeginBattle();  // all are there
