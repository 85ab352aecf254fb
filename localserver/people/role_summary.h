#pragma once

#include <cstdint>
#include <string>

class CGameUser;

namespace localserver {

// What lists show of a player, and what he is ranked by.
struct RoleSummary {
    uint64_t id = 0;
    std::string name;
    int level = 0;
    uint32_t headId = 0;
    int vipLevel = 0;     // one more than is shown
    int totalCombat = 0;  // of all his heroes
    int bestCombat = 0;   // of the strongest
    int towerFloor = 0;   // the highest that he has reached
    int arenaScore = 0;
    uint32_t arenaTime = 0;  // when he had reached it
    bool hasGrowthFund = false;
};

RoleSummary Summarise(CGameUser& user);

}  // namespace localserver
