#pragma once

#include <map>
#include <vector>

#include "common/protocol/ranking.h"
#include "localserver/people/role_summary.h"
#include "localserver/realm/feature.h"

namespace localserver {

struct Area;

// The rankings of the players.
//
//     for (const Ranked& other : GetRealm().features.Get<Rankings>().Rank(player.area, kTotalCombatRanking)) ...
struct Ranked {
    RoleSummary role;
    int value = 0;
};

class Rankings : public Feature {
public:
    // All players of the area with a value for this ranking, the best first. Families aren't included.
    std::vector<Ranked> Rank(const Area& area, ERanking ranking);

private:
    struct LineUpEntry {
        int totalCombat = 0;  // the list is valid while these stay the same
        int bestCombat = 0;
        STopDataInfo entry;
    };

    bool Start() override;
    Reply GetTop(Player& player, ERanking ranking);
    Reply GetTopFamilies(Player& player) const;
    STopDataInfo Describe(const Ranked& ranked, bool withLineUp);

    std::map<uint64_t, LineUpEntry> m_lineUps;  // by role
};

}  // namespace localserver
