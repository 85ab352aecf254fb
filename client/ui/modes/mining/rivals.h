#pragma once

#include <cstdint>

class CGameBaseLayer;

// The fighters in a mine, shown over the hall: the player's own heroes at work, or the guards that the player can
// attack.
void ShowMiners(CGameBaseLayer& hall, uint32_t mineId);
void AttackMine(CGameBaseLayer& hall);  // or the player gets a message, and can buy another raid
