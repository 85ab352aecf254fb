/*
 * Collects the player's own heroes for a type of map: the steered hero in the arena, otherwise
 * those in the slots that the battle mode names. The list is empty when there is no user, no arena
 * hero or no watchedHeroes function, and it holds no null pointers.
 */
#include "client/scene/battle/pvp/own_fighters.h"

#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/game_host.h"

std::vector<CGameNpc*> OwnFighters(uint8_t mapType) {
    std::vector<CGameNpc*> heroes;
    if (!GetUser()) return heroes;
    if (mapType == kMapOrvikArena) {
        if (GetOrvikHero()) heroes.push_back(GetOrvikHero());
        return heroes;
    }
    const SBattleMode& mode = BattleModeOf(mapType);
    if (!mode.watchedHeroes) return heroes;
    for (const int32_t slot : mode.watchedHeroes(*GetUser())) {
        // A slot number outside the container's range is skipped, just like a slot without a hero.
        const bool isTaken = slot >= 0 && slot < CHeroContainer::kMaxHeroes;
        CGameNpc* hero = isTaken ? GetUser()->GetHeroes().GetHero(slot) : nullptr;
        if (hero) heroes.push_back(hero);
    }
    return heroes;
}
