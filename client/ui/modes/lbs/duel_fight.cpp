// How a duel is watched and left: the way home leads through a new connection.

#include "client/core/client_events.h"
#include "client/core/game_client.h"
#include "client/core/reactions.h"
#include "client/scene/battle/battle_mode.h"
#include "client/scene/battle/map_client.h"
#include "client/scene/battle/points_won.h"
#include "client/systems/lbs_client.h"
#include "client/ui/framework/entrances.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"

namespace {

bool IsWon(const CMap&) {
    const CGameNpc* hero = GetOrvikHero();
    return hero && GetUser()->lbs.fightRoom && GetUser()->lbs.fightRoom->GetResult() == hero->side;
}

void Leave(CMap&, SBattleMode::ELeave how) {
    CGsLBSMgrClt::GoHome();
    MapSystem()->Leave();
    if (how == SBattleMode::kLeaveToWindow) Enter(kFuncDuels);
}

const CPointsWon fragments("duel fragments", kCostLbs);

const RegisterBattleMode mode(kMapDuel, [](SBattleMode& duel) {
    duel.isWon = IsWon;
    duel.gains = [](const CMap&, bool) { return fragments.Tell(); };
    duel.watchedHeroes = [](const CGameUser& user) { return user.lbs.lineUp; };
    duel.leave = Leave;
});

// The server removes the map two minutes after the end, and when the player has lost the connection.
void OnTakenOff() {
    const CMap* map = FightMap();
    const bool leavesByHimself = !App()->Link().IsConnected();
    if (!map || map->type != kMapDuel || leavesByHimself) return;
    CGsLBSMgrClt::GoHome();
    Enter(kFuncDuels);
}

const RegisterReactions reactions("lbs fight", [](CReactions& on) { on.Event(EV_HeroLeaveMap, OnTakenOff); });

}  // namespace
