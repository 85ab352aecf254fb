#pragma once

#include <array>

#include "common/protocol/ranking.h"
#include "common/world/system_part.h"
#include "qo_lib/event.h"

extern qo_lib::QoEventDefine CEV_RANKING;  // uint8_t ERanking, int32_t own rank: the list has arrived

// The rankings as the server has sent them, the best first. An entry with the id 0 is empty.
class CRankingsClt : public CSystemPart {
public:
    using Players = std::array<STopDataInfo, kRankingSize>;
    using Families = std::array<SFamilyTopInfo, kRankingSize>;

    void Send_GetTop(ERanking ranking) const;

    const Players& GetPlayers(ERanking ranking) const { return m_players[ranking]; }
    const Families& GetFamilies() const { return m_families; }

private:
    void RegisterCmds(CCmdChannel& channel) override;
    template <ERanking kRanking>
    void RC_Top(CGameUser&, const STopList& list);
    void RC_FamilyTop(CGameUser&, const SFamilyTopList& list);
    void RC_SelfTop(CGameUser&, ERanking ranking, int32_t ownRank);

    std::array<Players, kBestCombatRanking + 1> m_players;
    Families m_families;
};

CRankingsClt* Rankings();  // null without a world
