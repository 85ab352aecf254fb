#pragma once

#include <array>
#include <string>

// What a hero gains in one attribute with each level.
struct SAttributeGrowth {
    double value = 0;
    int grade = 0;
};
using HeroGrowth = std::array<SAttributeGrowth, 5>;  // vitality, strength, agility, intellect and luck

// As the game's script says. False, and logged for the window that asks, when it fails.
bool GetHeroGrowth(int npcId, int stars, HeroGrowth& growth, const char* errorText);

std::string GetGrowthLevel(int grade);  // the frame of the grade's picture
