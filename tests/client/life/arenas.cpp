// Fights against other players, which the servers run.

#include "client/scene/battle/map_client.h"
#include "client/systems/lbs_client.h"
#include "client/systems/orvik_client.h"
#include "client/systems/pve_orvik_client.h"
#include "common/model/user/user.h"
#include "tests/client/life/life.h"

namespace {

// Looks for an opponent who isn't stronger.
bool ClimbTheLadder(Life& life) {
    // Rolled before anything is sent, so about two calls in three end here without a request.
    if (!life.dice.OneIn(3)) return false;
    PveOrvikSystem()->Send_EnterHall();
    life.Answered();
    PveOrvikSystem()->Send_Defance({Life::BestTeam(), {}});
    life.Answered();
    // Checked after both answers, because they may change what the check reads.
    if (CGsPveOrvikMgr::CheckCanFight(Life::User()) != kPveOrvikOk) return false;
    PveOrvikSystem()->Send_Fight(life.dice.Below(3), {Life::BestTeam(), {}});
    // An answer alone isn't enough: a refused fight is answered too, but brings no map.
    if (!life.Answered() || !MapSystem()->GetCurMap()) return false;
    // A lost fight still counts as done; only a win is noted.
    if (life.FollowFight()) life.Note("ladder wins");
    return true;
}

// One against one. A stand-in replaces a missing opponent.
bool FightInTheArena(Life& life) {
    if (!life.dice.OneIn(3)) return false;
    OrvikSystem()->Send_EnterHall();
    life.Answered();
    if (OrvikSystem()->CheckEnterWait(Life::User()) != kOrvikOk) return false;
    OrvikSystem()->Send_EnterWait(kOrvikOne);
    life.Answered();
    OrvikSystem()->Send_StartFight(true);
    if (!life.AwaitOverTime(20, [] { return MapSystem()->GetCurMap() != nullptr; })) return false;
    if (life.FollowFight()) life.Note("arena wins");
    return true;
}

const RegisterChores chores({
    {"the ladder", kFuncPveOrvik, SChore::kOnce, ClimbTheLadder},
    {"the arena", kFuncOrvik, SChore::kOnce, FightInTheArena},
});

}  // namespace
