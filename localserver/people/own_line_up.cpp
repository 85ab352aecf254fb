#include "localserver/people/own_line_up.h"

#include <algorithm>

#include "common/model/creature/npc.h"
#include "common/model/creature/owned_npc.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"

namespace localserver {

bool IsOwnLineUp(const CGameUser& user, const LineUp& lineUp, int lowestLevel) {
    for (auto slot = lineUp.begin(); slot != lineUp.end(); ++slot) {
        if (*slot == kNoHero) continue;
        const CGameNpc* hero = *slot < CHeroContainer::kMaxHeroes ? user.GetHeroes().GetHero(*slot) : nullptr;
        if (!hero || hero->GetLevel() < lowestLevel || std::count(lineUp.begin(), slot, *slot) > 0) return false;
    }
    return true;
}

bool IsOwnTeam(const CGameUser& user, const LineUp& lineUp, int lowestLevel) {
    return lineUp != kEmptyLineUp && IsOwnLineUp(user, lineUp, lowestLevel);
}

void WriteFighters(const CGameUser& user, const LineUp& lineUp, qo_lib::QoPacket& out) {
    for (const int32_t slot : lineUp) WriteOptionalNpc(user.GetHeroes().GetHero(slot), out);
}

}  // namespace localserver
