#pragma once

#include <cstdint>
#include <string>

// A row of talent.csv: a talent as a hero's card shows it.
struct STalentData {
    int id = 0;
    uint32_t skillId = 0;
    std::string name;
    std::string image;
    std::string typeImage;
    std::string typeText;
    std::string tip;
};

const STalentData* ResFindTalentData(uint32_t id);
