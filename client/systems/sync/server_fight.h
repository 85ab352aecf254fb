#pragma once

#include <cstdint>

class CGameCreature;

// The creature with that id on the map of the player's hero in a fight on the server. Otherwise null.
CGameCreature* FindFighter(uint32_t id);
