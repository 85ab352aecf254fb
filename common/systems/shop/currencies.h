#pragma once

#include <cstdint>

class CGameUser;
enum EBuyError : int32_t;

// What the shops take, by ECostType. client/ui/kit/currency.h adds what the player sees of it.
struct SCurrency {
    int32_t (*heldBy)(const CGameUser&);
    void (*take)(CGameUser&, int32_t);  // no more than the player has
    EBuyError lacking;
};

const SCurrency* FindCurrency(int costType);  // null for an unknown code
