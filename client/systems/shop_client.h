#pragma once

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
    int RC_Refresh(qo_lib::QoPacket& in);
    int RC_Buy(qo_lib::QoPacket& in);
    int RC_Reset(qo_lib::QoPacket& in);
    int RC_ManCome(qo_lib::QoPacket& in);
    int RC_ManLeave(qo_lib::QoPacket& in);

    int RC_PackageInfo(qo_lib::QoPacket& in);
    int RC_BuyPackage(qo_lib::QoPacket& in);
    int RC_RefreshPackage(qo_lib::QoPacket& in);
    int RC_ResetLimit(qo_lib::QoPacket& in);
    int RC_LoginShop(qo_lib::QoPacket& in);
    int RC_LoginOffer(qo_lib::QoPacket& in);
    int RC_VipPacks(qo_lib::QoPacket& in);
    int RC_OpenGrow(qo_lib::QoPacket& in);
    int RC_BuyGrow(qo_lib::QoPacket& in);
    int RC_GetGrow(qo_lib::QoPacket& in);
};

CGameSysShopClt* ShopSystem();  // null without a world
