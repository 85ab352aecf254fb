#pragma once

#include <cstdint>
#include <string>
#include <vector>

// A row of mapinfo.csv: a battlefield or a city.
struct SMapInfo {
    struct SEffect {
        std::string name;
        int x = 0;
        int y = 0;
        int top = 0;
        int param1 = 0;
        int param2 = 0;
        int param3 = 0;
    };

    int id = 0;
    int width = 0;
    int height = 0;
    int moveYTop = 0;  // the area in which creatures move
    int moveYDown = 0;
    int middle = 0;
    std::string plistPath;
    std::string background;
    std::string music;
    std::vector<SEffect> effects;
};

const SMapInfo* ResFindMapInfo(uint32_t id);
