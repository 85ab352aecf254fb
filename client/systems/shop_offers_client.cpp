// The client's side of the gift packages, the login shop and the growth fund.

#include "client/core/game_client.h"
#include "client/systems/shop_client.h"
#include "common/model/user/user.h"
#include "common/protocol/shop.h"
#include "common/world/events.h"

using qo_lib::QoPacket;

void CGameSysShopClt::AskPackageInfo() const {
    App()->SendPacket(BeginWriteCmd(Packet(), c2s_shop::kPackageInfo), s2c_shop::kPackageInfo);
}

EBuyError CGameSysShopClt::OnBuyPackage(uint32_t packageId) const {
    const EBuyError error = GetUser() ? CheckBuyPackage(*GetUser(), packageId) : kBuyNotOffered;
    if (error == kBuyAllowed) {
        App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_shop::kBuyPackage), packageId),
                          s2c_shop::kBuyPackage);
    }
    return error;
}

void CGameSysShopClt::OnRefreshPackage() const {
    App()->SendPacket(BeginWriteCmd(Packet(), c2s_shop::kRefreshPackage));
}

bool CGameSysShopClt::OnLoginShop() const {
    return GetUser() && CanOpenLoginShop(*GetUser()) && CanBuyLoginShop(*GetUser()) &&
           App()->SendPacket(BeginWriteCmd(Packet(), c2s_shop::kLoginShop), s2c_shop::kLoginShop);
}

void CGameSysShopClt::Send_OpenGrowth() const {
    App()->SendPacket(BeginWriteCmd(Packet(), c2s_shop::kOpenGrowth), s2c_shop::kOpenGrowth);
}

bool CGameSysShopClt::Send_BuyGrowth() const {
    return GetUser() && CheckBuyGrowth(*GetUser()) &&
           App()->SendPacket(BeginWriteCmd(Packet(), c2s_shop::kBuyGrowth), s2c_shop::kBuyGrowth);
}

bool CGameSysShopClt::Send_GetGrowth(uint16_t rewardId) const {
    return GetUser() && CheckGetGrowth(*GetUser(), rewardId) &&
           App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_shop::kGetGrowth), rewardId),
                             s2c_shop::kGetGrowth);
}

int CGameSysShopClt::RC_PackageInfo(QoPacket& in) {
    SPackageList packages;
    if (!packages.Serialize(in)) return kUnreadable;
    SetPackageInfo(std::move(packages));
    if (GetUser()) Broadcast(EVENT_SHOP_PACKAGE_INFO, GetUser());
    return kHandled;
}

int CGameSysShopClt::RC_RefreshPackage(QoPacket& in) {
    SPackageList packages;
    if (!packages.Serialize(in)) return kUnreadable;
    SetPackageInfo(std::move(packages));
    if (GetUser()) Broadcast(EVENT_SHOP_PACKAGE_REFRESH, GetUser());
    return kHandled;
}

int CGameSysShopClt::RC_BuyPackage(QoPacket& in) {
    SPackageBought bought;
    if (!bought.Serialize(in)) return kUnreadable;
    if (!GetUser()) return kHandled;
    if (bought.error == kBuyAllowed) GetUser()->GetShops().packagesBought[bought.packageId] = bought.count;
    Broadcast(EVENT_SHOP_BUY_PACKAGE, GetUser(), bought.packageId, bought.error);
    return kHandled;
}

int CGameSysShopClt::RC_ResetLimit(QoPacket& in) {
    uint32_t version = 0;
    if (!in.ReadUint(version)) return kUnreadable;
    if (!GetUser()) return kHandled;
    GetUser()->GetShops().packageListVersion = version;
    GetUser()->GetShops().packagesBought.clear();
    return kHandled;
}

int CGameSysShopClt::RC_LoginShop(QoPacket& in) {
    constexpr uint8_t kBought = 1;
    uint8_t result = 0;
    if (!in.ReadByte(result)) return kUnreadable;
    if (!GetUser() || result != kBought) return kHandled;
    GetUser()->GetShops().loginOffer.closed = 1;
    Broadcast(EVENT_SHOP_LOGIN_SHOP, GetUser());
    return kHandled;
}

int CGameSysShopClt::RC_LoginOffer(QoPacket& in) {
    CShopContainer::LoginOffer offer;
    if (!offer.Serialize(in)) return kUnreadable;
    if (!GetUser()) return kHandled;
    GetUser()->GetShops().loginOffer = offer;
    Broadcast(EVENT_SHOP_LOGIN_SHOP, GetUser());
    return kHandled;
}

int CGameSysShopClt::RC_OpenGrow(QoPacket& in) {
    uint32_t buyers = 0;
    if (!in.ReadUint(buyers)) return kUnreadable;
    SetGrowthBuyers(buyers);
    Broadcast(CEV_GROWTH_FUND);
    return kHandled;
}

int CGameSysShopClt::RC_BuyGrow(QoPacket& in) {
    uint8_t bought = 0;
    uint32_t buyers = 0;
    if ((in << bought << buyers).IsError()) return kUnreadable;
    SetGrowthBuyers(buyers);
    if (GetUser()) GetUser()->growthFund.bought = bought;
    Broadcast(CEV_GROWTH_FUND);
    return kHandled;
}

int CGameSysShopClt::RC_GetGrow(QoPacket& in) {
    uint8_t result = 0;
    uint16_t rewardId = 0;
    if ((in << result << rewardId).IsError()) return kUnreadable;
    if (!GetUser() || result != 0) return kHandled;
    GetUser()->AddGrowth(rewardId);
    Broadcast(CEV_GROWTH_FUND);
    return kHandled;
}
