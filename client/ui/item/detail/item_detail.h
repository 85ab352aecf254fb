#pragma once

#include <cstdint>

// The detail of an item: what can be made from it, who wears it, how it is crafted, and where it is found.
void ShowItemDetail(uint32_t itemId);
