#pragma once

#include "client/ui/framework/base_layer.h"
#include "common/systems/shop/shop_system.h"

// The gift packages that are on sale for a while, or the time until the next sale.
class CGamePackage : public CGameBaseLayer {
public:
    bool init() override;
    void RefreshUI();

    // Why a purchase with any currency is refused; with no window open too. Nothing for kBuyAllowed.
    static void ShowError(EBuyError error);

private:
    void addListener() override;
    void ShowPackage(CWidgets& card, const SPackageInfo& package);
    void BuyPackage(uint32_t packageId, int64_t price);
};
