// The time-limited challenge of a new role: five stages, one after the other, each won once.

#include "common/systems/challenge/challenge_rules.h"

#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/systems/campaign/stage_tables.h"
#include "common/world/events.h"
#include "common/world/game_host.h"
#include "localserver/game/stage_fights.h"

namespace localserver {
namespace {

bool IsCurrentTarget(Player& player, const SNodeInfo& stage) {
    return GetServerTime() < player.ChallengeEndTime() && TargetOf(stage.id) == CurrentTarget(*player.user);
}

void FinishTarget(Player& player, const SNodeInfo&) {
    player.user->ChangeKUSO();
    Broadcast(EV_UserKUSO, player.user);
}

const RegisterStageFight g_challenge(kMapStageLike, [](StageFight& fight) {
    fight.countsPlays = false;
    fight.mayEnter = IsCurrentTarget;
    fight.onWon = FinishTarget;
});

}  // namespace
}  // namespace localserver
