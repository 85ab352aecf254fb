// The part of the game system "shop" that buys the packs of the VIP levels.

#include "client/core/game_client.h"
#include "client/systems/shop_client.h"
#include "common/model/user/user.h"
#include "common/protocol/shop.h"
#include "common/world/events.h"

EBuyError CGameSysShopClt::OnSendVipPacks(int vipLevel) const {
    if (!GetUser()) return kBuyNotOffered;
    const EBuyError error = CanBuyVipPacks(*GetUser(), vipLevel);
    if (error != kBuyAllowed) return error;
    const auto level = static_cast<uint8_t>(vipLevel);
    App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_shop::kVipPacks), level), s2c_shop::kVipPacks);
    return kBuyAllowed;
}

int CGameSysShopClt::RC_VipPacks(qo_lib::QoPacket& in) {
    int32_t error = kBuyAllowed;
    uint8_t vipLevel = 0;
    if ((in << error << vipLevel).IsError()) return kUnreadable;
    CGameUser* user = GetUser();
    if (!user || error != kBuyAllowed) return kHandled;
    user->AddVipPacks(vipLevel);
    Broadcast(EVENT_SHOP_VIP_PACKS, user, int{vipLevel});
    return kHandled;
}
