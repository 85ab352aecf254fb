// The growth fund, whose buyers are counted for each server.

#include "common/data/income_tables.h"
#include "common/data/script_config.h"
#include "common/model/user/user.h"
#include "common/protocol/shop.h"
#include "common/systems/shop/shop_system.h"
#include "localserver/areas.h"
#include "localserver/realm/realm.h"

namespace localserver {
namespace {

// Of the stand-ins every sixth has bought it: enough for the first payments, and too few for the last.
bool HasFund(const Realm& realm, const RoleSummary& role) {
    constexpr uint64_t kStandInsToABuyer = 6;
    return realm.standIns.Find(role.id) ? (role.id >> kServerIdBits) % kStandInsToABuyer == 0 : role.hasGrowthFund;
}

class GrowthFund : public Feature {
    bool Start() override {
        Serve(c2s_shop::kOpenGrowth, &GrowthFund::Open);
        Serve(c2s_shop::kBuyGrowth, &GrowthFund::Buy);
        Serve(c2s_shop::kGetGrowth, &GrowthFund::Claim);
        return true;
    }

    // The summaries are those of the last commit, so the player who asks is counted with the current values.
    uint32_t CountBuyers(const Player& asking) {
        uint32_t buyers = asking.user->growthFund.bought ? 1 : 0;
        for (const RoleSummary& role : GetRealm().people.All(asking.area)) {
            if (role.id != asking.roleId && HasFund(GetRealm(), role)) ++buyers;
        }
        return buyers;
    }

    Reply Open(Player& player) { return Reply(s2c_shop::kOpenGrowth, CountBuyers(player)); }

    Reply Buy(Player& player) {
        CGameUser& user = *player.user;
        if (ShopSystem_Shared()->CheckBuyGrowth(user)) {
            user.RemoveDiamond(CGsCfg::growDiamond);
            user.growthFund.bought = 1;
        }
        return Reply(s2c_shop::kBuyGrowth, user.growthFund.bought, CountBuyers(player));
    }

    Reply Claim(Player& player, uint16_t rewardId) {
        constexpr uint8_t kPaid = 0;
        constexpr uint8_t kRefused = 1;
        CGameUser& user = *player.user;
        ShopSystem_Shared()->SetGrowthBuyers(CountBuyers(player));
        if (!ShopSystem_Shared()->CheckGetGrowth(user, rewardId)) {
            return Reply(s2c_shop::kGetGrowth, kRefused, rewardId);
        }
        user.AddGrowth(rewardId);
        player.Send(s2c_shop::kGetGrowth, kPaid, rewardId);
        (void)Grant(player, {{kRewardDiamonds, Saturate(ResFindGrowInfo(rewardId)->diamonds)}});
        return Reply::None();
    }
};

const FeatureEntry g_growthFund("growth_fund", Make<GrowthFund>);

}  // namespace
}  // namespace localserver
