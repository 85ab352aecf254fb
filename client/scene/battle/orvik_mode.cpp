// How the arena's fights end. The servers take the player off the battlefield; then the hall opens again.

#include <memory>
#include <utility>

#include "client/core/client_events.h"
#include "client/core/reactions.h"
#include "client/scene/battle/battle_mode.h"
#include "client/systems/map_client.h"
#include "client/systems/orvik_client.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/windows.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"

namespace {

bool HasWon(const CMap&) {
    const CGameNpc* hero = GetOrvikHero();
    // The winner is stored as a side, not as a player. The fight room must exist whenever there is
    // a hero, and without a hero the fight counts as not won.
    return hero && GetUser()->orvik.fightRoom->winner == static_cast<uint8_t>(hero->side);
}

SBattleMode::SResult DescribeWin(const CMap&) {
    SBattleMode::SResult result;
    result.level = result.heroLevelCap = GetUser()->GetLevel();
    result.heroes.push_back({GetOrvikHero()});
    result.showsItems = false;
    return result;
}

const RegisterBattleMode mode(kMapOrvikArena, [](SBattleMode& arena) {
    arena.hasPause = arena.hasAutomatic = false;
    arena.isWon = HasWon;
    arena.result = DescribeWin;
    arena.leave = [](CMap&, SBattleMode::ELeave) { OrvikSystem()->Send_LeaveFight(); };
});

const RegisterReactions reactions("orvik_return", [](CReactions& on) {
    // Both handlers below are copied into the reactions, so they share the flag through a pointer
    // instead of holding a value each.
    const auto returns = std::make_shared<bool>(false);
    on.Event(EV_HeroLeaveMap, [returns] {
        const CMap* map = MapSystem()->GetCurMap();
        *returns = map && map->type == kMapOrvikArena;
    });
    on.EveryTick([returns] {
        // Windows() is asked first, so the flag survives the ticks in which there are no windows
        // yet. The exchange then clears it, and the hall opens once for each time the hero leaves
        // the arena.
        if (Windows() && std::exchange(*returns, false)) Enter(kFuncOrvik);
    });
});

}  // namespace
