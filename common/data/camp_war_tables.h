#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

namespace qo_lib {
class QoExpr;
}

// A row of campWar.csv: a city on the map of the camp war.
struct SCampWarCityInfo {
    int id = 0;
    float x = 0;
    float y = 0;
    float imageX = 0;
    float imageY = 0;
    float imageScale = 0;
    uint8_t camp = 0;
    uint8_t rewardType = 0;
    bool canHold = false;
    bool isMainCity = false;
    bool isSend = false;
    uint8_t armyColor = 0;  // the army is the city's own garrison
    uint8_t armyStar = 0;
    uint8_t armyReload = 0;
    uint16_t armyLevel = 0;
    int rewardNum = 0;
    int active = 0;
    int armyNum = 0;
    int armyMaxNum = 0;
    int armyHp = 0;
    int armyHead = 0;
    int strengthen = 0;
    std::string name;
    std::string image;
    std::string glowImage;
    std::vector<int> linkedCities;
    std::vector<int> linkTags;  // one for each linked city
};

// A row of campWarPost.csv: a rank in a camp.
struct SCampWarPostInfo {
    int id = 0;
    uint8_t holders = 0;
    int exploit = 0;
    std::string name;
    std::string nameIcon;
    std::string colorText;
    std::vector<int> rewardIcons;
    std::vector<int> rewardNums;  // one for each icon
    std::vector<int> color;       // red, green, blue
    std::vector<qo_lib::QoExpr*> rewards;
    std::vector<qo_lib::QoExpr*> npcValues;
};

// A row of campWarSkill.csv.
struct SCampWarSkillInfo {
    int id = 0;
    int cost = 0;
    int coolDown = 0;
    int duration = 0;
    int param1 = 0;
    std::string name;
    std::string nameIcon;
    std::string marquee;
    std::string description;
};

extern std::array<int, 3> g_campMain;  // the main cities of camps 1 to 3; 0 for none

const std::vector<const SCampWarCityInfo*>& ResGetAllCampWarCity();
const SCampWarPostInfo* ResFindCampWarPost(int id);
const SCampWarSkillInfo* ResFindCampWarSkill(int id);
