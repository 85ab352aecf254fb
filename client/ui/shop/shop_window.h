#pragma once

#include "common/systems/shop/shop.h"

// Opens the window of one of the seven shops. The Orvik arena's has no id of its own, and shares the general shop's.
void ShowShop(EShop shop);
