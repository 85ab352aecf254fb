#pragma once

#include <cstdint>
#include <vector>

#include "engine/tree/node.h"

// Which of the player's heroes have an empty slot for an item. Their roster indices are added to the list, best first;
// the answer is whether there is one, or whether the list has one afterwards.
bool isHaveHeroEquip(uint32_t itemId, std::vector<int>* heroes = nullptr);   // heroes who could wear it now
bool isHaveHeroEquip1(uint32_t itemId, std::vector<int>* heroes = nullptr);  // heroes who can't wear it yet

// A narrow panel with the portraits of three heroes who could wear the item, or otherwise of three who can't yet. Null
// when nobody needs the item.
engine::Ref<engine::Node> HeroCanEquip(uint32_t itemId, float scale);

// The mark on an item's icon when a hero is waiting for it: a tick when the hero could wear it now.
void MarkForWearers(engine::Node& icon, uint32_t itemId);
