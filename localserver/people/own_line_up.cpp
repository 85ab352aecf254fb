/*
 * Compares a line-up of roster slots with the heroes that the user has, and collects those heroes
 * for a fight. FightersOf makes no checks of its own, so a line-up from a client has to pass one
 * of the tests first.
 */
#include "localserver/people/own_line_up.h"

#include <algorithm>

#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"

namespace localserver {

bool IsOwnLineUp(const CGameUser& user, const LineUp& lineUp, int lowestLevel) {
    for (auto slot = lineUp.begin(); slot != lineUp.end(); ++slot) {
        if (*slot == kNoHero) continue;
        const CGameNpc* hero = *slot < CHeroContainer::kMaxHeroes ? user.GetHeroes().GetHero(*slot) : nullptr;
        // Counts only the places before this one, so the second of two equal slots fails. Empty
        // places were skipped above and may repeat.
        if (!hero || hero->GetLevel() < lowestLevel || std::count(lineUp.begin(), slot, *slot) > 0) return false;
    }
    return true;
}

bool IsOwnTeam(const CGameUser& user, const LineUp& lineUp, int lowestLevel) {
    // A line-up without heroes would pass IsOwnLineUp.
    return lineUp != kEmptyLineUp && IsOwnLineUp(user, lineUp, lowestLevel);
}

SSentFighters FightersOf(const CGameUser& user, const LineUp& lineUp) {
    SSentFighters::Heroes heroes{};
    for (int place = 0; place < kLineUpSize; ++place) heroes[place] = user.GetHeroes().GetHero(lineUp[place]);
    return SSentFighters(heroes);
}

}  // namespace localserver
