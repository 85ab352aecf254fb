#include "client/systems/ranking_client.h"

#include <algorithm>

#include "client/core/game_client.h"
#include "common/world/events.h"

using qo_lib::QoPacket;

qo_lib::QoEventDefine CEV_RANKING("Ranking", "ci");

namespace {

const RegisterSystemPart<CRankingsClt> g_part(kMiscSystemName);

// Entries beyond the end of a shorter list stay.
template <class Entry>
void Take(const std::vector<Entry>& told, std::array<Entry, kRankingSize>& ranking) {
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
    App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_ranking::kGetTop), ranking));
}

template <ERanking kRanking>
int CRankingsClt::RC_Top(QoPacket& in) {
    STopList list;
    if (!list.Serialize(in) || !GetUser()) return kUnreadable;
    if (kRanking == kOrvikRanking) m_players[kRanking].fill({});
    Take(list.entries, m_players[kRanking]);
    return kHandled;
}

int CRankingsClt::RC_FamilyTop(QoPacket& in) {
    SFamilyTopList list;
    if (!list.Serialize(in) || !GetUser()) return kUnreadable;
    Take(list.entries, m_families);
    return kHandled;
}

int CRankingsClt::RC_SelfTop(QoPacket& in) {
    uint8_t ranking = 0;
    int32_t ownRank = 0;
    if ((in << ranking << ownRank).IsError() || !GetUser()) return kUnreadable;
    Broadcast(CEV_RANKING, ranking, ownRank);
    return kHandled;
}
