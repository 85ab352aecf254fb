/*
 * Sorts the heroes twice: by combat to choose who goes, then by place to decide where each one
 * stands. The result holds roster slots, not pointers to heroes.
 */
#include "localserver/people/best_line_up.h"

#include <algorithm>
#include <vector>

#include "common/data/npc_table.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"

namespace localserver {

LineUp BestLineUp(const CGameUser& user) {
    struct Candidate {
        int32_t slot;
        int combat;
        int place;
    };
    std::vector<Candidate> team;
    for (int slot = 0; slot < user.GetHeroes().GetHeroCount(); ++slot) {
        CGameNpc* hero = user.GetHeroes().GetHero(slot);
        if (!hero) continue;
        hero->data.Recompute();
        team.push_back({slot, hero->GetHeroCombat(), hero->GetNpcInfo()->type});
    }
    std::stable_sort(team.begin(), team.end(), [](const auto& a, const auto& b) { return a.combat > b.combat; });
    team.resize(std::min<size_t>(team.size(), kLineUpSize));
    // Stable, so heroes with the same place stay in order of falling combat.
    std::stable_sort(team.begin(), team.end(), [](const auto& a, const auto& b) { return a.place < b.place; });

    LineUp lineUp = kEmptyLineUp;
    // With fewer heroes than kLineUpSize, the places left over keep their value from kEmptyLineUp.
    std::transform(team.begin(), team.end(), lineUp.begin(), [](const Candidate& hero) { return hero.slot; });
    return lineUp;
}

}  // namespace localserver
