// The entrances to the shops in the city.

#include "client/systems/shop_client.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/prompts.h"
#include "common/data/language.h"

namespace {

// The check also fails while there is no shop system, so the second call isn't reached through a
// null pointer.
const RegisterEntrance general(kFuncShop, [](SEntrance& shop) {
    shop.gate = {[](CGameUser& user) { return ShopSystem() && ShopSystem()->CheckCanEnterShop(user, kGeneralShop); },
                 [](CGameUser&) { ShowTip(LanStringFind("SHOP_MERCHANT_TIP")); }};
});

// This entrance sets a test of presence, not a gate.
const RegisterEntrance entrance(kFuncMerchant, [](SEntrance& merchant) { merchant.isPresent = IsMerchantStaying; });

}  // namespace
