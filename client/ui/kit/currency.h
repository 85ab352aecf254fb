#pragma once

#include "client/ui/framework/prompts.h"

// How a shop's currency looks. common/systems/shop/currencies.h tells how much of it the player has.
struct SCurrencyLook {
    const char* nameKey;
    const char* picture;  // about 42 x 42
    ECoin coin;           // for what more of it can be had
};

const SCurrencyLook* FindCurrencyLook(int costType);  // by ECostType; null for an unknown code
