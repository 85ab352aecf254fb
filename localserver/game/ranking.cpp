// The rankings: the fifty best of each, and the player's own place among all.

#include "localserver/game/ranking.h"

#include <algorithm>

#include "common/data/vip_table.h"
#include "common/model/user/user.h"
#include "localserver/game/family.h"
#include "localserver/people/best_line_up.h"
#include "localserver/realm/realm.h"

namespace localserver {
namespace {

struct Kind {
    ERanking ranking;
    s2c_ranking::Message<STopList> reply;
    int RoleSummary::*value;
};

constexpr Kind kKinds[] = {
    {kLevelRanking, s2c_ranking::kLevel, &RoleSummary::level},
    {kOrvikRanking, s2c_ranking::kOrvik, &RoleSummary::arenaScore},
    {kTowerRanking, s2c_ranking::kTower, &RoleSummary::towerFloor},
    {kTotalCombatRanking, s2c_ranking::kTotalCombat, &RoleSummary::totalCombat},
    {kBestCombatRanking, s2c_ranking::kBestCombat, &RoleSummary::bestCombat},
};

const Kind* FindKind(uint8_t ranking) {
    const auto found =
        std::find_if(std::begin(kKinds), std::end(kKinds), [=](const Kind& kind) { return kind.ranking == ranking; });
    return found == std::end(kKinds) ? nullptr : found;
}

bool IsBetter(const Ranked& a, const Ranked& b) {
    return a.value != b.value ? a.value > b.value : a.role.id < b.role.id;
}

}  // namespace

bool Rankings::Start() {
    Serve(c2s_ranking::kGetTop, &Rankings::GetTop);
    return true;
}

std::vector<Ranked> Rankings::Rank(const Area& area, ERanking ranking) {
    const Kind* kind = FindKind(ranking);
    std::vector<Ranked> ranked;
    if (!kind) return ranked;
    for (const RoleSummary& role : GetRealm().people.All(area)) {
        if (const int value = role.*kind->value; value > 0) ranked.push_back({role, value});
    }
    std::sort(ranked.begin(), ranked.end(), IsBetter);
    return ranked;
}

// The client keeps old entries behind a shorter list, so each list is filled up with empty entries.
Reply Rankings::GetTop(Player& player, ERanking ranking) {
    if (ranking == kFamilyRanking) return GetTopFamilies(player);
    const Kind* kind = FindKind(ranking);
    if (!kind) return Reply(s2c_ranking::kOwnRank, ranking, int32_t{0});
    const std::vector<Ranked> ranked = Rank(player.area, kind->ranking);
    STopList list;
    for (size_t i = 0; i < std::min(ranked.size(), kRankingSize); ++i) {
        list.push_back(Describe(ranked[i], ranking == kLevelRanking));
    }
    list.resize(kRankingSize);
    player.Send(kind->reply, list);

    const auto own = std::find_if(ranked.begin(), ranked.end(),
                                  [&player](const Ranked& other) { return other.role.id == player.roleId; });
    return Reply(s2c_ranking::kOwnRank, ranking,
                 own == ranked.end() ? int32_t{0} : static_cast<int32_t>(own - ranked.begin() + 1));
}

Reply Rankings::GetTopFamilies(Player& player) const {
    std::vector<FamilyInfo*> ranked = GetRealm().features.Get<Families>().All(player.area);
    std::sort(ranked.begin(), ranked.end(), [](const FamilyInfo* a, const FamilyInfo* b) {
        return std::tuple(b->level, b->exp, a->id) < std::tuple(a->level, a->exp, b->id);
    });
    SFamilyTopList list;
    for (size_t i = 0; i < std::min(ranked.size(), kRankingSize); ++i) {
        const FamilyInfo& family = *ranked[i];
        list.push_back({family.id, family.name, family.level, static_cast<int32_t>(family.exp)});
    }
    list.resize(kRankingSize);
    player.Send(s2c_ranking::kFamily, list);

    const auto own = std::find(ranked.begin(), ranked.end(), player.user->family.record.get());
    return Reply(s2c_ranking::kOwnRank, kFamilyRanking,
                 own == ranked.end() ? int32_t{0} : static_cast<int32_t>(own - ranked.begin() + 1));
}

STopDataInfo Rankings::Describe(const Ranked& ranked, bool withLineUp) {
    const RoleSummary& role = ranked.role;
    STopDataInfo entry;
    if (withLineUp) {
        LineUpEntry& known = m_lineUps[role.id];
        if (known.totalCombat != role.totalCombat || known.bestCombat != role.bestCombat) {
            known = {role.totalCombat, role.bestCombat, {}};
            if (const UserCopy user = GetRealm().people.Copy(role.id)) {
                const LineUp team = BestLineUp(*user);
                known.entry.hasLineUp = 1;
                known.entry.heroes = DescribeTeam(*user, team);
                known.entry.note = std::to_string(GetLineUpCombat(*user, team));
            }
        }
        entry = known.entry;
    }
    entry.id = role.id;
    entry.name = role.name;
    entry.value = ranked.value;
    // Others only need the level, not how much the player has paid.
    const SVipInfo* vip = ResFindVipInof(static_cast<uint8_t>(role.vipLevel));
    entry.vipPoints = vip ? vip->needRecharge : 0;
    return entry;
}

const FeatureEntry g_rankings("ranking", Make<Rankings>);

}  // namespace localserver
