// How the fights on the ladder end, and where they lead.

#include <utility>

#include "client/core/client_events.h"
#include "client/core/reactions.h"
#include "client/scene/battle/battle_mode.h"
#include "client/systems/map_client.h"
#include "client/systems/pve_orvik_client.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/modes/pve_orvik/new_best.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/pve_orvik/fight_room.h"
#include "common/world/game_host.h"

namespace {

// How he leaves. Whom the servers let go by themselves comes to the hall.
SBattleMode::ELeave g_way = SBattleMode::kLeaveToWindow;

bool IsWon(const CMap&) {
    const CGameNpc* hero = GetOrvikHero();
    const PveOrvikFightRoom* room = GetUser() ? GetUser()->pveOrvik.fightRoom.get() : nullptr;
    return hero && room && room->GetResult() == hero->side;
}

SBattleMode::SResult DescribeWin(const CMap&) {
    SBattleMode::SResult result;
    const CGameUser* user = GetUser();
    if (!user) return result;
    result.level = result.heroLevelCap = user->GetLevel();
    result.lineKey = "END_MEDAL";
    result.showsItems = false;
    for (const int32_t slot : user->pveOrvik.attack) {
        const CGameNpc* hero = slot == kNoHero ? nullptr : user->GetHeroes().GetHero(slot);
        if (hero) result.heroes.push_back({hero});
    }
    return result;
}

const RegisterBattleMode mode(kMapPveOrvik, [](SBattleMode& ladder) {
    ladder.watchedHeroes = [](const CGameUser& user) { return user.pveOrvik.attack; };
    ladder.isWon = IsWon;
    ladder.result = DescribeWin;
    ladder.onResultShown = [](CMap&, bool) { ShowNewBestRank(PveOrvikSystem()->TakeNewBest()); };
    ladder.leave = [](const CMap&, SBattleMode::ELeave how) {
        g_way = how;
        PveOrvikSystem()->Send_LeaveFight();
    };
});

// The server lets him go, and he is back in the hall, unless he goes to his heroes.
const RegisterReactions reactions("pve_orvik fight", [](CReactions& on) {
    on.Event(EV_HeroLeaveMap, [] {
        const CMap* map = MapSystem() ? MapSystem()->GetCurMap() : nullptr;
        if (!map || map->type != kMapPveOrvik) return;
        const SBattleMode::ELeave way = std::exchange(g_way, SBattleMode::kLeaveToWindow);
        if (way == SBattleMode::kLeaveToWindow) Enter(kFuncPveOrvik);
    });
});

}  // namespace
