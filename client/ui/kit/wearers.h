#pragma once

#include <cstdint>
#include <vector>

#include "engine/tree/node.h"

// Which of the player's heroes have an empty slot for an item. Their roster indices are added to the list, best first;
// the answer is whether there is one, or whether the list has one afterwards.
bool isHaveHeroEquip(uint32_t itemId, std::vector<int>* heroes = nullptr);   // who could put it on now
bool isHaveHeroEquip1(uint32_t itemId, std::vector<int>* heroes = nullptr);  // who cannot yet

// A narrow panel with the heads of three who could, or else of three who cannot yet. Null when nobody needs the item.
engine::Ref<engine::Node> HeroCanEquip(uint32_t itemId, float scale);

// The mark on an item's icon for what one of them is waiting for: a tick when he could put it on now.
void MarkForWearers(engine::Node& icon, uint32_t itemId);
