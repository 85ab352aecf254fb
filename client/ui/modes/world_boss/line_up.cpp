// The fighters against the world boss.

#include "client/ui/line_up/line_up.h"

#include "client/systems/world_boss_client.h"
#include "common/model/user/user.h"

namespace {

// Describes the line-up that the fight page opens under the same key. It starts from the team
// saved with the user's world boss data, and the chosen team goes straight to Send_StartFight.
const RegisterLineUp lineUp(kLineUpWorldBoss, [](SLineUpKind& kind) {
    kind.saved = [](const CGameUser& user) { return user.worldBoss.lineUp; };
    kind.lowestLevel = CGsWorldBossMgr::GetLowestHeroLevel;
    kind.hires = FamilyHires;
    kind.start = [](const SLineUpRequest&, const SFightTeam& team) { WorldBossSystem()->Send_StartFight(team); };
});

}  // namespace
