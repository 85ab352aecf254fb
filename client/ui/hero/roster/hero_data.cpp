/*
 * Sorts the heroes of the chosen position into three lists: owned, locked and ready to be
 * summoned. Changing the type only stores it, so reLoadData has to follow before the lists match.
 * The owned list comes from the player's roster, the other two from the table of all heroes minus
 * those owned. Stepping from one hero to the next works on the owned list alone.
 */
#include "client/ui/hero/roster/hero_data.h"

#include <algorithm>
#include <utility>

#include "client/systems/hero_client.h"
#include "client/ui/framework/windows.h"
#include "client/ui/hero/roster/hero_layer.h"
#include "client/ui/kit/roster_order.h"
#include "common/data/npc_table.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/game_host.h"

// std::exchange returns the old type, which is then compared with the new one, so storing and
// detecting a change are one step.
bool CGameHeroData::SetHeroType(HeroType type) {
    return std::exchange(m_type, type) != type;
}

// Clearing comes first, so that without a user or hero system the lists end up empty rather than
// stale. The loaders rely on both having been checked here.
void CGameHeroData::reLoadData() {
    m_owned.clear();
    m_locked.clear();
    m_summonable.clear();
    if (!GetUser() || !HeroSystem()) return;
    LoadHaveHero();
    LoadNoAndCallHero();
}

void CGameHeroData::LoadHaveHero() {
    for (const int index : SortedRoster()) {
        const CGameNpc& hero = *GetUser()->GetHeroes().GetHero(index);
        const SNpc* npc = hero.GetNpcInfo();
        if (npc && (m_type == kHeroAll || npc->type == m_type)) {
            m_owned.push_back({hero.GetNpcId(), index, HeroItemInfo::kOwned});
        }
    }
}

void CGameHeroData::LoadNoAndCallHero() {
    for (const SNpc* npc : GetResAllNpc()) {
        if (m_type != kHeroAll && npc->type != m_type) continue;
        // Owned heroes are skipped, so none appears in two lists. The rest get index -1, having no
        // place in the roster.
        if (GetUser()->GetHeroes().FindHeroByIndex(npc->id)) continue;
        const bool canCall = HeroSystem()->CheckCanCallHero(GetUser(), npc->id);
        (canCall ? m_summonable : m_locked)
            .push_back({npc->id, -1, canCall ? HeroItemInfo::kSummonable : HeroItemInfo::kLocked});
    }
}

int CGameHeroData::GetBackAndNext(int heroIndex, bool next) const {
    if (m_owned.empty()) return heroIndex;
    const int count = static_cast<int>(m_owned.size());
    const auto found = std::find_if(m_owned.begin(), m_owned.end(),
                                    [heroIndex](const HeroItemInfo& hero) { return hero.index == heroIndex; });
    const int place = found == m_owned.end() ? 0 : static_cast<int>(found - m_owned.begin());
    // Going back adds count - 1 instead of subtracting 1, so the remainder is never negative: with
    // 5 heroes, back from place 0 is 4 % 5 = 4, and next from place 4 is 5 % 5 = 0.
    return m_owned[(place + (next ? 1 : count - 1)) % count].index;
}

// Builds its own lists at each call, so it works with the roster closed and leaves the lists of an
// open one alone.
int HeroBeside(int heroIndex, bool next) {
    CGameHeroData heroes;
    if (const auto* roster = FindWindow<CGameHeroLayer>(kFuncHeroes)) heroes.SetHeroType(roster->GetHeroType());
    heroes.reLoadData();
    return heroes.GetBackAndNext(heroIndex, next);
}
