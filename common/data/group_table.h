#pragma once

#include <cstdint>
#include <string>
#include <vector>

// A row of group.csv: heroes who get a bonus together.
struct SGroupInfo {
    uint16_t id = 0;
    std::vector<int> heroIds;
    std::string name;
    std::string description;
};

const std::vector<const SGroupInfo*>& ResGetAllGroup();
