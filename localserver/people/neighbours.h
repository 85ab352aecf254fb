#pragma once

#include <cstdint>
#include <vector>

#include "localserver/people/stand_ins.h"

namespace localserver {

// A stand-in who lives near a player, as the chat server shows him and as the duels find him.
struct Neighbour {
    const RoleSummary* who;
    double latitude;  // from the player's own place, in degrees
    double longitude;
};

// Twelve whose levels are the nearest to the player's, and not below the lowest.
std::vector<Neighbour> NeighboursOf(const StandIns& standIns, int level, int lowestLevel);

// What a stand-in makes of a challenge. Among any twelve neighbours one never answers and one refuses.
enum class ETemper { kAccepts, kRefuses, kSilent };
ETemper TemperOf(const StandIns& standIns, uint64_t roleId);

}  // namespace localserver
