#pragma once

#include <cstdint>

void SellItem(uint32_t objId);  // asks how many pieces of a stack in the bag
