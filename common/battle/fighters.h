#pragma once

#include "common/data/encounter_table.h"

class CGameNpc;

enum ESide : int8_t { kOwnSide = 0, kEnemySide = 1 };

// Creates the monster that an encounter's entry describes, with skills of its level. Null when there is no such npc.
CGameNpc* CreateEnemy(const SMeetEnemy::SEnemyInfo& entry);

// Puts the creature, with full health, on its side and facing the enemy. It doesn't have an AI yet and isn't on a map.
void PrepareFighter(CGameNpc& npc, ESide side, double factor = 1.0);
