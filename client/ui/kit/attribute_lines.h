#pragma once

#include "engine/tree/node.h"

class CItemInstance;

// What a piece of equipment adds, a line for each attribute: "Strength: 10 +3", the last being what smithing has
// added. The node is 300 wide and anchored at its bottom left. Null for no item, and for one that is no equipment.
engine::Ref<engine::Node> disPlayPro(CItemInstance* item, engine::Color nameColor, engine::Color valueColor,
                                     engine::Color bonusColor, float fontSize, float spacing, int* lineCount = nullptr);
