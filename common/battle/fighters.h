#pragma once

#include "common/data/encounter_table.h"

class CGameNpc;

enum ESide : int8_t { kOwnSide = 0, kEnemySide = 1 };

// The monster that an encounter's entry describes, with skills of its level; null when there is no such npc.
CGameNpc* CreateEnemy(const SMeetEnemy::SEnemyInfo& entry);

// Rested, on its side and facing the other; it has yet to get an AI and to enter a map.
void PrepareFighter(CGameNpc& npc, ESide side, double factor = 1.0);
