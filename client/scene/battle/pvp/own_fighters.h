#pragma once

#include <vector>

#include "client/scene/battle/battle_mode.h"

class CGameNpc;

// The player's own heroes in a fight between players: the hero that the player steers in the arena, or those in a fight
// that the player watches.
std::vector<CGameNpc*> OwnFighters(uint8_t mapType);
