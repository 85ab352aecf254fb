#pragma once

#include <cstdint>

// A row of exp.csv.
struct SUserUpLevelInfo {
    uint32_t level = 0;
    int needExp = 0;
    int rewardBp = 0;  // stamina for reaching the level
};

// A row of heroexp.csv.
struct SHeroUpLevelInfo {
    uint32_t level = 0;
    int needExp = 0;
};

const SUserUpLevelInfo* ResFindUserUpLevelInfo(uint32_t level);
const SHeroUpLevelInfo* ResFindHeroUpLevelInfo(uint32_t level);
