#pragma once

#include <cstdint>

// Opens the enchanting window, or uses the open one, and shows one of the player's heroes there. With a slot it also
// shows the piece that the hero wears in it.
void ShowEnchant(uint32_t npcId, int slot = -1);
