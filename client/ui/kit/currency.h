#pragma once

#include "client/ui/framework/prompts.h"

// How the player sees what the shops take. common/systems/shop/currencies.h tells how much of it he has.
struct SCurrencyLook {
    const char* nameKey;
    const char* picture;  // about 42 x 42
    ECoin coin;           // for what more of it can be had
};

const SCurrencyLook* FindCurrencyLook(int costType);  // by ECostType; null for a code that stands for none
