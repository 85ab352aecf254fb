#pragma once

#include <cstdint>
#include <string>

class CGameUser;

namespace localserver {

// What lists and rankings show of a player.
struct RoleSummary {
    uint64_t id = 0;
    std::string name;
    int level = 0;
    uint32_t headId = 0;
    int vipLevel = 0;     // one more than is shown
    int totalCombat = 0;  // of all the player's heroes
    int bestCombat = 0;   // of the strongest
    int towerFloor = 0;   // the highest one reached
    int arenaScore = 0;
    uint32_t arenaTime = 0;  // when it was reached
    bool hasGrowthFund = false;
};

RoleSummary Summarise(CGameUser& user);

}  // namespace localserver
