/*
 * Condenses a user into the values that lists show.
 */
#include "localserver/people/role_summary.h"

#include "common/model/user/user.h"
#include "common/systems/orvik/orvik_score.h"

namespace localserver {

RoleSummary Summarise(CGameUser& user) {
    // Must come first, because the combat values below are read from the user.
    user.ComposeHeroGS();
    // The values follow the order of RoleSummary's members, so a new member needs its value at the
    // same place.
    return {user.GetDbId(),
            user.name,
            user.GetLevel(),
            user.profile.headId,
            user.GetVipLevel(),
            user.combat.total,
            user.combat.best,
            user.tower.bestFloor,
            static_cast<int>(user.orvik.score),
            user.orvik.scoreRecord ? user.orvik.scoreRecord->time : 0,
            user.growthFund.bought != 0};
}

}  // namespace localserver
