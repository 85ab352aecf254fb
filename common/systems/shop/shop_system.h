#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "common/systems/shop/currencies.h"
#include "common/systems/shop/packages.h"
#include "common/systems/shop/shop_container.h"
#include "common/world/game_system.h"

namespace qo_lib {
class QoExpr;
}

class CGameUser;

// Each with the user first.
extern qo_lib::QoEventDefine EVENT_SHOP_RESET;        // int shop
extern qo_lib::QoEventDefine EVENT_SHOP_REFRESH;      // int shop
extern qo_lib::QoEventDefine EVENT_SHOP_BUY_ITEM;     // int shop, uint32_t entry id
extern qo_lib::QoEventDefine EVENT_SHOP_BUY_PACKAGE;  // uint32_t package id, int EBuyError
extern qo_lib::QoEventDefine EVENT_SHOP_PACKAGE_REFRESH;
extern qo_lib::QoEventDefine EVENT_SHOP_LOGIN_SHOP;
extern qo_lib::QoEventDefine EVENT_SHOP_VIP_PACKS;  // int VIP level

struct SShopPrice {
    int costType = 0;    // an ECostType
    int64_t amount = 0;  // of all pieces of the offer
};

// The pack that each VIP level may buy once.
struct SVipPacks {
    int32_t itemId = 0;
    int32_t itemCount = 0;
    int32_t price = 0;  // of one item, in diamonds
    std::string showIds;
    std::string showCounts;

    int64_t FullPrice() const { return int64_t{price} * itemCount; }
};

// The game system "shop": which shops a player can enter, what is due, and what the player can buy, for both ends.
//
// There is a file with the rules for each subject: shop_system.cpp for the seven shops, packages.cpp, login_shop.cpp,
// vip_packs.cpp and growth_fund.cpp.
class CGameSystemShop : public CGameSystemImp {
    QO_CLASS(CGameSystemShop)

public:
    bool Init(const qo_lib::QoIni& config) override;  // fails without a reset hour for each shop

    // The seven shops. An index is an EShop, and may come straight from a request.
    bool CheckCanEnterShop(const CGameUser& user, int index) const;
    bool CheckTimeRefresh(const CGameUser& user, int index) const;
    bool CheckRestShop(const CGameUser& user, int index) const;
    static bool CheckRefresh(uint32_t lastTime, int hour);
    static std::optional<int> GetNextRefreshTime(uint32_t lastTime, int hour);  // the hour, if it comes today
    // Null means refused, without a reason that could be shown.
    std::optional<EBuyError> CheckBuyItem(const CGameUser& user, int index, uint32_t entryId) const;
    static std::optional<SShopPrice> PriceOf(const SShopInfo& entry, int index);  // null when that shop has none for it
    std::optional<int> DiamondRefreshPrice(const CGameUser& user, int index) const;  // null when the script fails
    bool CheckDiamondRefresh(const CGameUser& user, int index) const;

    // Gift packages.
    EBuyError CheckBuyPackage(const CGameUser& user, uint32_t packageId) const;
    const SPackageList& GetPackageInfo() const { return m_packages; }
    const SPackageInfo* GetPackageInfo(uint32_t packageId) const;
    void SetPackageInfo(SPackageList packages) { m_packages = std::move(packages); }

    // The login shop.
    bool CanOpenLoginShop(const CGameUser& user) const;
    bool CanBuyLoginShop(const CGameUser& user) const;

    // The packs of the VIP levels.
    static std::optional<SVipPacks> GetVipPacksInfo(int vipLevel);
    static EBuyError CanBuyVipPacks(const CGameUser& user, int vipLevel);

    // The growth fund. The number of its buyers opens some of its rewards.
    bool CheckBuyGrowth(const CGameUser& user) const;
    bool CheckGetGrowth(const CGameUser& user, uint32_t rewardId) const;
    uint32_t GetGrowthBuyers() const { return m_growthBuyers; }
    void SetGrowthBuyers(uint32_t buyers) { m_growthBuyers = buyers; }

protected:
    // The hours at which a shop is restocked.
    std::vector<int> RefreshHours(int index) const;

private:
    std::vector<int> m_resetHours;     // by shop
    std::vector<int> m_merchantHours;  // of the general shop and the travelling merchant
    std::vector<int> m_modeHours;      // of the modes' shops, from the tower's on
    std::vector<qo_lib::QoExpr*> m_generalShopConditions;
    SPackageList m_packages;
    uint32_t m_growthBuyers = 0;
};

CGameSystemShop* ShopSystem_Shared();  // null without a world
