#pragma once

#include <cstdint>

#include "common/world/wire.h"

// The commands of the game system "shop": the seven shops, the gift packages, the login shop, the packs of the VIP
// levels and the growth fund.

constexpr char kShopSystemName[] = "shop";

namespace c2s_shop {
enum Id : int16_t {
    kRefresh = 101,         // int shop: its hour has come
    kBuy = 102,             // SShopEntry
    kReset = 103,           // int shop: its day has changed
    kDiamondRefresh = 104,  // int shop
    kMerchantGone = 106,
    kCheckMerchant = 107,
    kPackageInfo = 108,
    kBuyPackage = 109,  // uint32 package id
    kRefreshPackage = 110,
    kLoginShop = 111,  // buys the offer
    kVipPacks = 112,   // byte VIP level
    kOpenGrowth = 113,
    kBuyGrowth = 114,
    kGetGrowth = 115,  // uint16 reward id
};
constexpr const char* SystemOf(Id) {
    return kShopSystemName;
}
}  // namespace c2s_shop

namespace s2c_shop {
enum Id : int16_t {
    kRefresh = 101,       // int shop, then CShop
    kBuy = 102,           // SShopEntry: it is sold
    kReset = 103,         // int shop, uint32 reset time
    kMerchantCome = 104,  // uint32 arrival time
    kMerchantLeave = 105,
    kPackageInfo = 106,     // SPackageList, to be shown
    kBuyPackage = 107,      // SPackageBought
    kRefreshPackage = 108,  // SPackageList
    kResetLimit = 109,      // uint32 version of the package list: nothing of it is bought yet
    kLoginShop = 110,       // byte, 1 for bought
    kLoginOffer = 111,      // CShopContainer::LoginOffer
    kVipPacks = 112,        // int EBuyError, byte VIP level
    kOpenGrowth = 113,      // uint32 buyers of the fund
    kBuyGrowth = 114,       // byte bought, uint32 buyers of the fund
    kGetGrowth = 115,       // byte result (0 for success), uint16 reward id
};
constexpr const char* SystemOf(Id) {
    return kShopSystemName;
}
}  // namespace s2c_shop

struct SShopEntry {
    int32_t shop = 0;
    uint32_t entryId = 0;

    bool Serialize(qo_lib::QoPacket& packet) { return !(packet << shop << entryId).IsError(); }
};

struct SPackageBought {
    int32_t error = 0;  // an EBuyError
    uint32_t packageId = 0;
    uint32_t count = 0;  // how many the player has bought by now; only without an error

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << error << packageId;
        if (error == 0) packet << count;
        return !packet.IsError();
    }
};
