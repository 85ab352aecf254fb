// The packs of the VIP levels. The script "GetVipPacksInfo" says what is in them.

#include "common/model/item/bags.h"
#include "common/model/user/user.h"
#include "common/systems/shop/shop_system.h"
#include "common/world/game_host.h"
#include "qo_lib/log.h"
#include "qo_lib/lua.h"

// Passes the level to the script and reads the pack from the table that comes back. Null covers a
// missing script, an error in it and a pack without a usable item, count or price, so a caller
// can't tell these apart.
std::optional<SVipPacks> CGameSystemShop::GetVipPacksInfo(int vipLevel) {
    if (!GameScript()) return std::nullopt;
    qo_lib::QoLuaTable table;
    if (const char* error = GameScript()->Call("GetVipPacksInfo", "i:t", vipLevel, &table)) {
        qo_lib::qoLog().Info("GetVipPacksInfo lua error %s", error);
        return std::nullopt;
    }
    SVipPacks pack;
    pack.itemId = table["itemID"].ToInt();
    pack.itemCount = table["itemNum"].ToInt();
    pack.price = table["price"].ToInt();
    pack.showIds = table["showID"].ToText();
    pack.showCounts = table["showNum"].ToText();
    // A price of 0 passes, so the script can give a pack away.
    if (pack.itemId <= 0 || pack.itemCount <= 0 || pack.price < 0) return std::nullopt;  // there is none
    return pack;
}

// The first check that fails decides the answer: a player who lacks both room and diamonds is told
// about the room.
EBuyError CGameSystemShop::CanBuyVipPacks(const CGameUser& user, int vipLevel) {
    const std::optional<SVipPacks> pack = GetVipPacksInfo(vipLevel);
    if (!pack) return kBuyNotOffered;
    if (user.isBuyVipPacks(static_cast<uint8_t>(vipLevel))) return kBuySoldOut;
    if (!user.GetBags().CheckAddItem(pack->itemId, pack->itemCount)) return kBuyLacksRoom;
    // Three items at 200 each need 600 diamonds.
    if (user.data.diamonds < pack->FullPrice()) return kBuyLacksDiamonds;
    return vipLevel < user.GetVipLevel() ? kBuyAllowed : kBuyLacksVipLevel;
}
