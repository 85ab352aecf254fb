#pragma once

#include <cstdint>

// Opens the enchanting, or takes the one that is open, and shows one of the player's heroes there; with a slot also the
// piece that he wears in it.
void ShowEnchant(uint32_t npcId, int slot = -1);
