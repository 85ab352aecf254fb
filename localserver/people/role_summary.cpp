#include "localserver/people/role_summary.h"

#include "common/model/user/user.h"

namespace localserver {

RoleSummary Summarise(CGameUser& user) {
    user.ComposeHeroGS();
    return {user.GetDbId(),
            user.name,
            user.GetLevel(),
            user.profile.headId,
            user.GetVipLevel(),
            user.combat.total,
            user.combat.best,
            user.tower.bestFloor,
            static_cast<int>(user.orvik.score),
            user.growthFund.bought != 0};
}

}  // namespace localserver
