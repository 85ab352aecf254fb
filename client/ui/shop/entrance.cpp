// The way to the travelling merchant.

#include "client/ui/framework/entrances.h"
#include "common/systems/shop/shop_container.h"

namespace {

const RegisterEntrance entrance(kFuncMerchant, [](SEntrance& merchant) { merchant.isPresent = IsMerchantStaying; });

}  // namespace
