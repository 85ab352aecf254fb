// The part of the game system "shop" that buys the packs of the VIP levels.

#include "client/core/game_client.h"
#include "client/core/requests.h"
#include "client/systems/shop_client.h"
#include "common/model/user/user.h"
#include "common/world/events.h"

EBuyError CGameSysShopClt::OnSendVipPacks(int vipLevel) const {
    if (!GetUser()) return kBuyNotOffered;
    const EBuyError error = CanBuyVipPacks(*GetUser(), vipLevel);
    if (error == kBuyAllowed) Ask(c2s_shop::kVipPacks, static_cast<uint8_t>(vipLevel));
    return error;
}

void CGameSysShopClt::RC_VipPacks(CGameUser& user, EBuyError error, uint8_t vipLevel) {
    if (error != kBuyAllowed) return;
    user.AddVipPacks(vipLevel);
    Broadcast(EVENT_SHOP_VIP_PACKS, &user, int{vipLevel});
}
