#pragma once

#include <cstdint>

// Opens the list of the player's groups: all of them, or those of one hero. Below the level for it he is told.
void ShowGroups(uint32_t npcId = 0);
