#pragma once

#include <array>
#include <string>

#include "common/model/creature/attributes.h"
#include "engine/tree/node.h"

class CItemInstance;

// An attribute as the player reads it.
struct SAttributeLine {
    std::string Printed(float value) const;  // "35", "35.5"; of a critical one "12%", "12.50%"

    const char* key;  // of its name
    EAttr attr;
    bool inHundredths = false;  // of a percent
};

// everything that the player can see, in the order of every list
extern const std::array<SAttributeLine, 21> kAttributeLines;

// What a piece of equipment adds, a line for each attribute: "Strength: 10 +3", the last being what smithing has
// added. The node is 300 wide and anchored at its bottom left. Null for no item, and for one that is no equipment.
engine::Ref<engine::Node> disPlayPro(CItemInstance* item, engine::Color nameColor, engine::Color valueColor,
                                     engine::Color bonusColor, float fontSize, float spacing, int* lineCount = nullptr);
