#pragma once

#include <map>
#include <vector>

#include "common/protocol/ranking.h"
#include "localserver/people/role_summary.h"
#include "localserver/realm/feature.h"

namespace localserver {

struct Area;

// Who is the best at what.
//
//     for (const Ranked& other : GetRealm().features.Get<Rankings>().Rank(player.area, kTotalCombatRanking)) ...
struct Ranked {
    RoleSummary role;
    int value = 0;
};

class Rankings : public Feature {
public:
    // All players of the area who have something to be ranked by, the best first. Families are no players.
    std::vector<Ranked> Rank(const Area& area, ERanking ranking);

private:
    struct LineUpEntry {
        int totalCombat = 0;  // it is as it was while these are
        int bestCombat = 0;
        STopDataInfo entry;
    };

    bool Start() override;
    Reply GetTop(Player& player, uint8_t ranking);
    Reply GetTopFamilies(Player& player) const;
    STopDataInfo Describe(const Ranked& ranked, bool withLineUp);

    std::map<uint64_t, LineUpEntry> m_lineUps;  // by role
};

}  // namespace localserver
