#pragma once

#include <cstdint>

#include "common/protocol/amount.h"
#include "common/systems/shop/cost_type.h"

namespace qo_lib {
class QoEventDefine;
}

class CGameUser;

// Why something can't be bought. This is also sent.
enum EBuyError : int32_t {
    kBuyAllowed = 0,
    kBuyLacksRoom = 1,
    kBuyLacksGold = 2,
    kBuyLacksDiamonds = 3,
    kBuyLacksOrvikPatches = 4,
    kBuyLacksTowerPatches = 5,
    kBuyLacksDuelFragments = 6,
    kBuyLacksPveOrvikPatches = 7,
    kBuySoldOut = 8,
    kBuyNotOffered = 9,
    kBuyLimitReached = 10,
    kBuyLacksVipLevel = 11,
    kBuyLacksFeats = 12,
};

// What client and servers know about a currency. A new one is a row of kCurrencies: then the servers tell the client
// every change, the windows follow it, and shops take it. The feature that it belongs to
//     user.AddCurrency(kCostShells, 5);              // gives it
//     fields("shells", user.pond.shells);            // stores it, in its server's Keep
//     player.user->OnCurrencyUpdate(kCostShells, 0)  // tells it to a client that has just entered, in OnWholeUser
struct SCurrency {
    int32_t HeldBy(const CGameUser& user) const { return amount(const_cast<CGameUser&>(user)); }
    void Update(CGameUser& user, int32_t total, int32_t change) const;  // as the server has told it

    ECostType type;
    int32_t& (*amount)(CGameUser&);
    AmountMessage message;
    const char* messageName;
    EBuyError lacking;
    const char* lackingKey;
    const char* nameKey;
    const char* picture;                       // about 42 x 42
    const char* priceColumn;                   // of "itemtalbe.csv"
    qo_lib::QoEventDefine* changed = nullptr;  // sent before EV_UserCurrencyChanged, for this currency alone
};

extern const SCurrency kCurrencies[kCostTypeCount];  // by ECostType

const SCurrency* FindCurrency(int costType);  // null for an unknown code
const char* FindLackingKey(EBuyError error);  // the text for a currency that the player lacks; null for other errors
