#pragma once

#include <cstdint>

class CGameCreature;

// The creature of that id on the map of the player's hero in a fight that the server runs; else null.
CGameCreature* FindFighter(uint32_t id);
