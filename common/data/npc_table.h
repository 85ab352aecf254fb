#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

struct SNpcEvent {
    std::string name;
    int paramCount = 0;
    std::array<int, 5> params{};
};

// A row of npc.csv: a hero or a monster.
struct SNpc {
    uint16_t id = 0;
    uint8_t campType = 0;
    int type = 0;
    uint8_t shareType = 0;
    int moveSpeed = 0;
    int modelSpeed = 0;
    uint8_t job = 0;
    uint8_t sex = 0;
    std::string name;
    std::string description;
    uint32_t defaultAdvancedId = 0;
    uint8_t defaultStartLevel = 0;
    int defaultColorLevel = 0;
    int defaultAttackId = 0;
    std::vector<int> colorSkillIds;  // four or more
    std::string head;
    std::string avatar;
    std::string sound;
    float clickX = 0;
    float clickY = 0;
    std::map<std::string, SNpcEvent, std::less<>> events;  // by name
};

const SNpc* ResFindNpc(int id);
const std::vector<const SNpc*>& GetResAllNpc();  // those of camp type 0 or 2, in file order
