#pragma once

#include "common/protocol/shop.h"
#include "common/systems/shop/shop_system.h"

extern qo_lib::QoEventDefine CEV_GROWTH_FUND;  // its buyers, its purchase or one of its rewards have changed

// The game system "shop" on the client. Its requests are checked by the shared rules first; what these refuse is not
// sent. Once a second it asks for what is due, but only while the server can answer.
//
// shop_client.cpp holds the seven shops, shop_offers_client.cpp the packages, the login shop, the VIP packs and the
// fund.
class CGameSysShopClt : public CGameSystemShop {
    QO_CLASS(CGameSysShopClt)

public:
    bool Init(const qo_lib::QoIni& config) override;
    void OnTimer(uint32_t id) override;

    bool OnBuyItem(int index, uint32_t entryId) const;
    bool OnDiaRefreshShop(int index) const;
    void OnSendCheckManCome() const;      // after a fight, which may have called the merchant
    int GetNextRefresh(int index) const;  // an hour; below 0 that of tomorrow, negated
    int64_t GetShopManLeaveTime() const;  // seconds

    void AskPackageInfo() const;  // the answer opens the window
    EBuyError OnBuyPackage(uint32_t packageId) const;
    void OnRefreshPackage() const;
    bool OnLoginShop() const;
    EBuyError OnSendVipPacks(int vipLevel) const;
    void Send_OpenGrowth() const;
    bool Send_BuyGrowth() const;
    bool Send_GetGrowth(uint16_t rewardId) const;

private:
    void RC_Refresh(CGameUser& user, int32_t index, SShopGoods&& told);
    void RC_Buy(CGameUser& user, int32_t index, uint32_t entryId);
    void RC_Reset(CGameUser& user, int32_t index, uint32_t time);
    void RC_ManCome(CGameUser& user, uint32_t arrivalTime);
    void RC_ManLeave(CGameUser& user);

    void RC_PackageInfo(SPackageList packages);
    void RC_BuyPackage(CGameUser& user, const SPackageBought& bought);
    void RC_RefreshPackage(SPackageList packages);
    void RC_ResetLimit(CGameUser& user, uint32_t version);
    void RC_LoginShop(CGameUser& user, uint8_t result);
    void RC_LoginOffer(CGameUser& user, const CShopContainer::LoginOffer& offer);
    void RC_VipPacks(CGameUser& user, EBuyError error, uint8_t vipLevel);
    void RC_OpenGrow(uint32_t buyers);
    void RC_BuyGrow(CGameUser& user, uint8_t bought, uint32_t buyers);
    void RC_GetGrow(CGameUser& user, uint8_t result, uint16_t rewardId);
};

CGameSysShopClt* ShopSystem();  // null without a world
