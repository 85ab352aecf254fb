#pragma once

#include <cstdint>

void ShowBuyItem(int shop, uint32_t entryId);  // one offer of an EShop, to be bought as a whole
