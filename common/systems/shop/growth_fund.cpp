// The growth fund: paid for once, it pays back as the player and the number of its buyers grow.

#include "common/data/income_tables.h"
#include "common/data/script_config.h"
#include "common/model/user/user.h"
#include "common/systems/shop/shop_system.h"

bool CGameSystemShop::CheckBuyGrowth(const CGameUser& user) const {
    return !user.growthFund.bought && user.data.diamonds >= CGsCfg::growDiamond &&
           user.GetVipLevel() > CGsCfg::growVipLv;
}

bool CGameSystemShop::CheckGetGrowth(const CGameUser& user, uint32_t rewardId) const {
    const SGrowth* reward = ResFindGrowInfo(rewardId);
    if (!user.growthFund.bought || !reward || user.isGrowth(reward->id)) return false;
    const int64_t reached = reward->type == SGrowth::kByLevel ? user.GetLevel() : int64_t{m_growthBuyers};
    return reached >= reward->limit;
}
