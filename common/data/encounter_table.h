#pragma once

#include <array>
#include <cstdint>
#include <vector>

// A row of meetenemy.csv: the enemies of one battle, in up to three waves.
struct SMeetEnemy {
    struct SEnemyInfo {
        uint16_t npcId = 0;
        uint8_t level = 0;
        uint8_t starLevel = 0;
        uint8_t colorLevel = 0;
        int gold = 0;
        float factor = 1;  // of its strength
    };
    struct SWave {
        std::vector<SEnemyInfo> enemies;
        uint8_t bossIndex = 0;
    };

    int id = 0;
    std::array<SWave, 3> waves;
};

const SMeetEnemy* ResFindMeetEnemy(uint32_t id);
