// The packs that the VIP levels may buy, once each.

#include "common/model/user/user.h"
#include "common/protocol/shop.h"
#include "common/systems/shop/shop_system.h"
#include "localserver/realm/feature.h"

namespace localserver {
namespace {

// The rules decide on a purchase, and this feature carries it out: it pays, records the level and
// grants the item.
class VipPacks : public Feature {
    bool Start() override {
        Serve(c2s_shop::kVipPacks, &VipPacks::Buy);
        return true;
    }

    Reply Buy(Player& player, uint8_t vipLevel) {
        CGameUser& user = *player.user;
        const EBuyError error = CGameSystemShop::CanBuyVipPacks(user, vipLevel);
        if (error == kBuyAllowed) {
            // The pack is dereferenced unchecked, relying on the rules having allowed the level.
            const SVipPacks pack = *CGameSystemShop::GetVipPacksInfo(vipLevel);
            user.RemoveDiamond(static_cast<int>(pack.FullPrice()));
            user.AddVipPacks(vipLevel);
            (void)Grant(player, {{pack.itemId, pack.itemCount}});
        }
        // The outcome is sent in either case. A refused purchase gets here with nothing paid or
        // recorded.
        return Reply(s2c_shop::kVipPacks, error, vipLevel);
    }
};

const FeatureEntry g_vipPacks("vip_packs", Make<VipPacks>);

}  // namespace
}  // namespace localserver
