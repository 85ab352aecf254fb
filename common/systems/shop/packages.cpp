/*
 * Reads and writes the list of gift packages, and decides whether a player may buy one. The
 * decision combines the shop's current list with the purchases recorded in the player's
 * CShopContainer.
 */
#include "common/systems/shop/packages.h"

#include "common/model/item/bags.h"
#include "common/model/record/record_io.h"
#include "common/model/user/user.h"
#include "common/systems/shop/shop_system.h"

using qo_lib::QoPacket;

bool SPackageList::Serialize(QoPacket& packet) {
    packet << state;
    if (packet.IsReading()) packages.clear();
    // A closed shop's form ends after startTime. Reading it has already emptied the packages, but
    // leaves version and endTime as they were.
    if (IsClosed()) return !(packet << startTime).IsError();

    packet << version << endTime;
    SerializeList<int32_t>(packet, packages, [&packet](SPackageInfo& package) {
        packet << package.id << package.stock << package.itemCount << package.price << package.itemId << package.limit;
    });
    return !packet.IsError();
}

const SPackageInfo* CGameSystemShop::GetPackageInfo(uint32_t packageId) const {
    for (const SPackageInfo& package : m_packages.packages) {
        if (package.id == packageId) return &package;
    }
    return nullptr;
}

EBuyError CGameSystemShop::CheckBuyPackage(const CGameUser& user, uint32_t packageId) const {
    const SPackageInfo* package = GetPackageInfo(packageId);
    if (!package || m_packages.IsClosed()) return kBuyNotOffered;
    if (package->stock == 0) return kBuySoldOut;

    const CShopContainer& shops = user.GetShops();
    // The purchase counts belong to one version of the list, so they can't be held against the
    // limits of another.
    if (shops.packageListVersion != m_packages.version) return kBuyNotOffered;
    const auto bought = shops.packagesBought.find(packageId);
    // A package never bought counts as 0, so a limit of 0 refuses even the first purchase.
    if ((bought == shops.packagesBought.end() ? 0 : bought->second) >= package->limit) return kBuyLimitReached;
    if (!user.GetBags().CheckAddItem(package->itemId, Saturate(package->itemCount))) return kBuyLacksRoom;
    // FullPrice stops at INT64_MAX instead of wrapping round, so a huge price can't turn into a
    // small one.
    return user.data.diamonds < package->FullPrice() ? kBuyLacksDiamonds : kBuyAllowed;
}
