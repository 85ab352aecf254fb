// How the arena's fights end. The servers take the player off the battlefield; then the hall opens again.

#include "client/scene/battle/battle_mode.h"
#include "client/scene/battle/points_won.h"
#include "client/systems/orvik_client.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"

namespace {

bool HasWon(const CMap&) {
    const CGameNpc* hero = GetOrvikHero();
    return hero && GetUser()->orvik.fightRoom->winner == static_cast<uint8_t>(hero->side);
}

const CPointsWon patches("arena patches", kCostOrvik);

const RegisterBattleMode mode(kMapOrvikArena, [](SBattleMode& arena) {
    arena.isWon = HasWon;
    arena.areLevelsEqual = true;
    arena.gains = [](const CMap&, bool) { return patches.Tell(); };
    arena.hall = kFuncOrvik;
    arena.leave = [](CMap&, SBattleMode::ELeave) { OrvikSystem()->Send_LeaveFight(); };
});

}  // namespace
