#pragma once

#include <cstdint>

// Opens the list of the player's hero bonds: all of them, or those of one hero. Below the required level the player
// gets a message.
void ShowGroups(uint32_t npcId = 0);
