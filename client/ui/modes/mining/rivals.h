#pragma once

#include <cstdint>

class CGameBaseLayer;

// Whom the player meets in the mines, over the hall: his own heroes at work, or the guards whom he attacks.
void ShowMiners(CGameBaseLayer& hall, uint32_t mineId);
void AttackMine(CGameBaseLayer& hall);  // or he is told why not, and may buy another plunder
