// The client's side of the gift packages, the login shop and the growth fund.

#include "client/core/game_client.h"
#include "client/core/requests.h"
#include "client/systems/shop_client.h"
#include "common/model/user/user.h"
#include "common/world/events.h"

void CGameSysShopClt::AskPackageInfo() const {
    Ask(c2s_shop::kPackageInfo);
}

EBuyError CGameSysShopClt::OnBuyPackage(uint32_t packageId) const {
    // Without a player the answer is kBuyNotOffered. The error is returned either way so that the
    // caller can show the reason; kBuyAllowed says that the shared check passed, not that the
    // purchase is done.
    const EBuyError error = GetUser() ? CheckBuyPackage(*GetUser(), packageId) : kBuyNotOffered;
    if (error == kBuyAllowed) Ask(c2s_shop::kBuyPackage, packageId);
    return error;
}

void CGameSysShopClt::OnRefreshPackage() const {
    Ask(c2s_shop::kRefreshPackage);
}

bool CGameSysShopClt::OnLoginShop() const {
    // Both conditions must hold before anything is sent, and the user is tested first because they
    // dereference it.
    return GetUser() && CanOpenLoginShop(*GetUser()) && CanBuyLoginShop(*GetUser()) && Ask(c2s_shop::kLoginShop);
}

void CGameSysShopClt::Send_OpenGrowth() const {
    Ask(c2s_shop::kOpenGrowth);
}

bool CGameSysShopClt::Send_BuyGrowth() const {
    return GetUser() && CheckBuyGrowth(*GetUser()) && Ask(c2s_shop::kBuyGrowth);
}

bool CGameSysShopClt::Send_GetGrowth(uint16_t rewardId) const {
    return GetUser() && CheckGetGrowth(*GetUser(), rewardId) && Ask(c2s_shop::kGetGrowth, rewardId);
}

void CGameSysShopClt::RC_PackageInfo(SPackageList packages) {
    // The list is stored even without a player; only the event needs one, since it passes the
    // player on.
    SetPackageInfo(std::move(packages));
    if (GetUser()) Broadcast(EVENT_SHOP_PACKAGE_INFO, GetUser());
}

void CGameSysShopClt::RC_RefreshPackage(SPackageList packages) {
    SetPackageInfo(std::move(packages));
    // The list is handled as in RC_PackageInfo, but a different event lets listeners tell a
    // refresh from a first request.
    if (GetUser()) Broadcast(EVENT_SHOP_PACKAGE_REFRESH, GetUser());
}

void CGameSysShopClt::RC_BuyPackage(CGameUser& user, const SPackageBought& bought) {
    // The count is the server's total and replaces the old one: after 2, a message with 3 gives 3,
    // not 5. The event is sent for refusals as well, with the error.
    if (bought.error == kBuyAllowed) user.GetShops().packagesBought[bought.packageId] = bought.count;
    Broadcast(EVENT_SHOP_BUY_PACKAGE, &user, bought.packageId, bought.error);
}

void CGameSysShopClt::RC_ResetLimit(CGameUser& user, uint32_t version) {
    user.GetShops().packageListVersion = version;
    // The counts belong to the earlier version of the list, so they are dropped together with it.
    // No event is sent.
    user.GetShops().packagesBought.clear();
}

void CGameSysShopClt::RC_LoginShop(CGameUser& user, uint8_t result) {
    constexpr uint8_t kBought = 1;
    // Here 1 means success, unlike in RC_GetGrow, where 0 does. Other results change nothing and
    // raise no event.
    if (result != kBought) return;
    user.GetShops().loginOffer.closed = 1;
    Broadcast(EVENT_SHOP_LOGIN_SHOP, &user);
}

void CGameSysShopClt::RC_LoginOffer(CGameUser& user, const CShopContainer::LoginOffer& offer) {
    // The whole offer is replaced, including the closed mark that RC_LoginShop sets.
    user.GetShops().loginOffer = offer;
    Broadcast(EVENT_SHOP_LOGIN_SHOP, &user);
}

void CGameSysShopClt::RC_OpenGrow(uint32_t buyers) {
    SetGrowthBuyers(buyers);
    Broadcast(CEV_GROWTH_FUND);
}

void CGameSysShopClt::RC_BuyGrow(CGameUser& user, uint8_t bought, uint32_t buyers) {
    // The number of buyers is updated whatever the value of bought.
    SetGrowthBuyers(buyers);
    user.growthFund.bought = bought;
    Broadcast(CEV_GROWTH_FUND);
}

void CGameSysShopClt::RC_GetGrow(CGameUser& user, uint8_t result, uint16_t rewardId) {
    // A refused reward is neither recorded nor announced.
    if (result != 0) return;
    user.AddGrowth(rewardId);
    Broadcast(CEV_GROWTH_FUND);
}
