#pragma once

#include <vector>

#include "client/scene/battle/battle_mode.h"

class CGameNpc;

// The player's own heroes in a fight between players: the one whom he steers in the arena, or those whom he watches.
std::vector<CGameNpc*> OwnFighters(uint8_t mapType);

// What such a fight shows when it is won, unless its mode has more to tell: his level, and these heroes.
SBattleMode::SResult PvpResult(const CMap& map);
