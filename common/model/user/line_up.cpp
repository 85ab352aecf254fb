/*
 * Adds up the combat values of a line-up's heroes, and closes the gaps between them.
 */
#include "common/model/user/line_up.h"

#include <utility>

#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"

int GetLineUpCombat(const CGameUser& user, const LineUp& lineUp) {
    int combat = 0;
    for (const int32_t slot : lineUp) {
        CGameNpc* hero = user.GetHeroes().GetHero(slot);
        if (!hero) continue;
        hero->data.Recompute();
        combat = WrapAdd(combat, hero->GetHeroCombat());
    }
    return combat;
}

void CloseGaps(LineUp& lineUp, int keptFree) {
    for (int position = 0; position < kLineUpSize; ++position) {
        if (position == keptFree) continue;
        // The slots 4, -1, -1, 7, 2 become 4, 7, 2, -1, -1: position 1 takes the 7, then position
        // 2 takes the 2.
        for (int later = position + 1; later < kLineUpSize && lineUp[position] == kNoHero; ++later) {
            std::swap(lineUp[position], lineUp[later]);
        }
    }
}
