/*
 * Stores the ranking lists that the server sends and asks for a new one on request. The lists
 * arrive silently: only RC_SelfTop broadcasts CEV_RANKING, with the ranking and the player's own
 * rank.
 */
#include "client/systems/ranking_client.h"

#include <algorithm>

#include "client/core/requests.h"
#include "common/world/events.h"

qo_lib::QoEventDefine CEV_RANKING("Ranking", "ci");

namespace {

// Attaches the rankings to the system named by kMiscSystemName, and Rankings() finds them through
// this same object.
const RegisterSystemPart<CRankingsClt> g_part(kMiscSystemName);

// Entries beyond the end of a shorter list stay.
template <class Entry>
void Take(const std::vector<Entry>& told, std::array<Entry, kRankingSize>& ranking) {
    // The smaller of both sizes is copied, so a list longer than kRankingSize is cut off at the
    // end of the array.
    std::copy_n(told.begin(), std::min(told.size(), kRankingSize), ranking.begin());
}

}  // namespace

CRankingsClt* Rankings() {
    return g_part.Find();
}

void CRankingsClt::RegisterCmds(CCmdChannel& channel) {
    using Self = CRankingsClt;
    using namespace s2c_ranking;
    static const Command<Self> kCommands[] = {
        {kOwnRank, &Self::RC_SelfTop, "s2c_misc_self_top"},
        {kLevel, &Self::RC_Top<kLevelRanking>, "s2c_misc_user_level_top"},
        {kFamily, &Self::RC_FamilyTop, "s2c_misc_family_top"},
        {kOrvik, &Self::RC_Top<kOrvikRanking>, "s2c_misc_orvik_top"},
        {kTotalCombat, &Self::RC_Top<kTotalCombatRanking>, "s2c_misc_total_gs_top"},
        {kBestCombat, &Self::RC_Top<kBestCombatRanking>, "s2c_misc_max_gs_top"},
        {kTower, &Self::RC_Top<kTowerRanking>, "s2c_misc_babel_top"},
    };
    channel.AddCmds(this, kCommands);
}

void CRankingsClt::Send_GetTop(ERanking ranking) const {
    Ask(c2s_ranking::kGetTop, ranking);
}

template <ERanking kRanking>
void CRankingsClt::RC_Top(CGameUser&, const STopList& list) {
    // This ranking is emptied first, so a shorter list leaves no old entries behind. The others
    // keep theirs, as Take says.
    if (kRanking == kOrvikRanking) m_players[kRanking].fill({});
    Take(list, m_players[kRanking]);
}

void CRankingsClt::RC_FamilyTop(CGameUser&, const SFamilyTopList& list) {
    Take(list, m_families);
}

void CRankingsClt::RC_SelfTop(CGameUser&, ERanking ranking, int32_t ownRank) {
    // Stores nothing: the player's own rank exists only in the event.
    Broadcast(CEV_RANKING, ranking, ownRank);
}
