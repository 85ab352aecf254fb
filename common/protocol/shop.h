#pragma once

#include <cstdint>

#include "common/systems/shop/currencies.h"
#include "common/systems/shop/packages.h"
#include "common/systems/shop/shop_container.h"
#include "common/world/message.h"

// The messages of the game system "shop": the seven shops, the gift packages, the login shop, the packs of the VIP
// levels and the growth fund. A shop is an EShop; it is sent as a number, because
// both ends use it as an index.

inline constexpr char kShopSystemName[] = "shop";

using SShopGoods = Form<&CShop::Serialize>;

struct SPackageBought {
    EBuyError error = kBuyAllowed;
    uint32_t packageId = 0;
    uint32_t count = 0;  // how many the player has bought by now; only without an error

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << error << packageId;
        if (error == kBuyAllowed) packet << count;
        return !packet.IsError();
    }
};

namespace s2c_shop {
template <class... Fields>
using Message = SystemMessage<kShopSystemName, Fields...>;

constexpr Message<int32_t, SShopGoods> kRefresh{101};  // shop
constexpr Message<int32_t, uint32_t> kBuy{102};        // shop, entry that is sold now
constexpr Message<int32_t, uint32_t> kReset{103};      // shop, reset time
constexpr Message<uint32_t> kMerchantCome{104};        // arrival time
constexpr Message<> kMerchantLeave{105};
constexpr Message<SPackageList> kPackageInfo{106};  // to be shown
constexpr Message<SPackageBought> kBuyPackage{107};
constexpr Message<SPackageList> kRefreshPackage{108};
constexpr Message<uint32_t> kResetLimit{109};  // version of the package list: nothing of it is bought yet
constexpr Message<uint8_t> kLoginShop{110};    // 1 for bought
constexpr Message<CShopContainer::LoginOffer> kLoginOffer{111};
constexpr Message<EBuyError, uint8_t> kVipPacks{112};  // error, VIP level
constexpr Message<uint32_t> kOpenGrowth{113};          // buyers of the fund
constexpr Message<uint8_t, uint32_t> kBuyGrowth{114};  // bought, buyers of the fund
constexpr Message<uint8_t, uint16_t> kGetGrowth{115};  // 0 for success, reward

// Never sent: a refresh for diamonds waits for it until the client has seen in a kRefresh that it is done. kRefresh
// also answers the timer, and waiting for that one would let the player buy the next refresh at the price of this one.
constexpr Message<> kPaidRefresh{-kRefresh.id};
}  // namespace s2c_shop

namespace c2s_shop {
template <class... Fields>
using Request = SystemRequest<kShopSystemName, Fields...>;

constexpr Request<int32_t> kRefresh{101};                                              // shop whose hour has come
constexpr Request<int32_t, uint32_t> kBuy{102, s2c_shop::kBuy, ERefusal::kByMessage};  // shop, entry
constexpr Request<int32_t> kReset{103};                                                // shop whose day has changed
constexpr Request<int32_t> kDiamondRefresh{104, s2c_shop::kPaidRefresh, ERefusal::kByMessage};  // shop
constexpr Request<> kMerchantGone{106};
constexpr Request<> kCheckMerchant{107};
constexpr Request<> kPackageInfo{108, s2c_shop::kPackageInfo};
constexpr Request<uint32_t> kBuyPackage{109, s2c_shop::kBuyPackage};  // package
constexpr Request<> kRefreshPackage{110};
constexpr Request<> kLoginShop{111, s2c_shop::kLoginShop};       // buys the offer
constexpr Request<uint8_t> kVipPacks{112, s2c_shop::kVipPacks};  // VIP level
constexpr Request<> kOpenGrowth{113, s2c_shop::kOpenGrowth};
constexpr Request<> kBuyGrowth{114, s2c_shop::kBuyGrowth};
constexpr Request<uint16_t> kGetGrowth{115, s2c_shop::kGetGrowth};  // reward
}  // namespace c2s_shop
