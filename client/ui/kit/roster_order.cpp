/*
 * Defines the two orders for heroes by comparing tuples, in which a later field counts only if all
 * earlier ones are equal.
 */
#include "client/ui/kit/roster_order.h"

#include <algorithm>
#include <tuple>

#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/game_host.h"

bool ChangePermutation(const CGameNpc& a, const CGameNpc& b) {
    const auto rank = [](const CGameNpc& hero) {
        // The id is negated so that the smaller one ranks higher, and widened first so that the
        // negation can't overflow.
        return std::tuple(hero.GetLevel(), hero.data.starLevel, hero.data.colorLevel, -int64_t{hero.GetNpcId()});
    };
    return rank(a) < rank(b);
}

bool lstHeroSort(int a, int b) {
    if (!GetUser()) return false;
    const CGameNpc* first = GetUser()->GetHeroes().GetHero(a);
    const CGameNpc* second = GetUser()->GetHeroes().GetHero(b);
    return first && second && ChangePermutation(*first, *second);
}

std::vector<int> SortedRoster() {
    std::vector<int> indices;
    for (int index = 0; GetUser() && index < GetUser()->GetHeroes().GetHeroCount(); ++index) {
        // Gaps are left out, since lstHeroSort would call them equal to every hero and std::sort
        // needs a consistent order.
        if (GetUser()->GetHeroes().GetHero(index)) indices.push_back(index);
    }
    // The swapped arguments put the best hero first.
    std::sort(indices.begin(), indices.end(), [](int a, int b) { return lstHeroSort(b, a); });
    return indices;
}

bool change_hero_sort(const CGameNpc& a, const CGameNpc& b) {
    const auto rank = [](const CGameNpc& hero) {
        return std::tuple(hero.GetLevel(), hero.data.colorLevel, hero.data.starLevel, -int64_t{hero.GetNpcId()});
    };
    return rank(a) > rank(b);
}
