#pragma once

#include <cstdint>

// The detail of an item: what it can become, who wears it, how it is made, and where it is found.
void ShowItemDetail(uint32_t itemId);
