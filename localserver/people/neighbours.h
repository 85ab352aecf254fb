#pragma once

#include <cstdint>
#include <vector>

#include "localserver/people/stand_ins.h"

namespace localserver {

// A stand-in near a player, for the chat server and the duels.
struct Neighbour {
    const RoleSummary* who;
    double latitude;  // from the player's own place, in degrees
    double longitude;
};

// Twelve with levels nearest to the player's, and not below the lowest.
std::vector<Neighbour> NeighboursOf(const StandIns& standIns, int level, int lowestLevel);

// What a stand-in makes of a challenge. Among any twelve neighbours one never answers and one refuses.
enum class ETemper { kAccepts, kRefuses, kSilent };
ETemper TemperOf(const StandIns& standIns, uint64_t roleId);

}  // namespace localserver
