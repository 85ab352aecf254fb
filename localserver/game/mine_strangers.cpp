#include "localserver/game/mine_strangers.h"

#include "common/data/head_table.h"
#include "common/data/resources.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/mining/mining_system.h"
#include "common/world/game_host.h"
#include "localserver/people/best_line_up.h"

namespace localserver {
namespace {

// A side of the last fight of a visit: the winners have lost something too.
std::vector<SPlunderHeroInfo> Side(const CGameUser& user, const LineUp& heroes, bool hasWon) {
    // Slots without a hero are left out, so a side can be shorter than its line-up. A loser is
    // dead, with neither health nor fury.
    std::vector<SPlunderHeroInfo> side;
    for (const int32_t slot : heroes) {
        const CGameNpc* hero = user.GetHeroes().GetHero(slot);
        if (!hero) continue;
        const SBabelHeroState state{static_cast<float>(RandomNumber(15, 90)) / 100, RandomNumber(0, 900), false};
        side.push_back(SPlunderHeroInfo::Of(*hero, hasWon ? state : SBabelHeroState{0, 0, true}));
    }
    return side;
}

}  // namespace

uint64_t MineStrangers::Choose(const StandIns& standIns, int lowest, int highest) {
    if (m_teams.empty()) {
        for (const RoleSummary& other : standIns.All()) {
            const UserCopy user = StandIns::Copy(other.id);
            if (user) m_teams.emplace(GetLineUpCombat(*user, BestLineUp(*user)), other.id);
        }
    }
    if (m_teams.empty()) return 0;
    // Both limits are included. If no team lies between them, first is the next stronger one and
    // its predecessor is taken: with teams of 500, 900 and 2000, a range of 1000 to 1400 gives
    // 900, while 100 to 200 gives 500, the weakest.
    const auto first = m_teams.lower_bound(lowest);
    const auto suitable = static_cast<int>(std::distance(first, m_teams.upper_bound(highest)));
    if (suitable > 0) return std::next(first, RandomNumber(0, suitable - 1))->second;
    return first == m_teams.begin() ? first->second : std::prev(first)->second;
}

CGsMiningInfoOne MineStrangers::MineFor(const StandIns& standIns, int combat) {
    CGsMiningInfoOne mine;
    const UserCopy owner = StandIns::Copy(Choose(standIns, combat * 0.7, combat));
    const std::vector<int>& minutes = MiningSystem_Shared()->GetWorkMinutes();
    if (!owner || minutes.empty()) return mine;
    mine.kind = static_cast<uint8_t>(RandomNumber(CGsMiningInfoOne::kGold, CGsMiningInfoOne::kItems));
    mine.levelIndex = static_cast<uint8_t>(RandomNumber(0, static_cast<int>(minutes.size()) - 1));
    const int seconds = minutes[mine.levelIndex] * 60;
    // A quarter to three quarters of the time has passed: of 240 minutes, 3600 to 10800 of the
    // 14400 seconds, so at least 3600 remain for a raid.
    const int worked = RandomNumber(seconds / 4, seconds * 3 / 4);
    mine.lastRewardTime = GetServerTime() - worked;
    mine.endTime = mine.lastRewardTime + seconds;

    const LineUp guards = BestLineUp(*owner);
    mine.strength = GetLineUpCombat(*owner, guards);
    mine.SetHeroes(*owner, guards);
    mine.ownerId = owner->GetDbId();
    mine.ownerName = owner->name;
    mine.ownerLevel = static_cast<int16_t>(owner->GetLevel());
    mine.ownerPicture = HeadFrame(owner->profile.headId);
    CGsMiningMgr::ComputeReward(mine);
    return mine;
}

CPlunderInfo MineStrangers::Visit(const StandIns& standIns, const CGameUser& owner, const CGsMiningInfoOne& mine) {
    CPlunderInfo visit;
    const int strength = static_cast<int>(mine.strength);
    const UserCopy visitor = StandIns::Copy(Choose(standIns, strength * 0.7, strength * 1.2));
    if (!visitor) return visit;
    const LineUp team = BestLineUp(*visitor);
    // The chance follows the shares of power: 3000 against a visitor's 1000 is repelled for 3000
    // of the 4001 possible numbers, about 75 percent.
    visit.repelled = RandomNumber(0, strength + GetLineUpCombat(*visitor, team)) < strength;
    visit.plundererId = visitor->GetDbId();
    visit.name = visitor->name;
    visit.level = static_cast<int16_t>(visitor->GetLevel());
    visit.headId = static_cast<int16_t>(visitor->profile.headId);
    visit.fights.push_back({Side(*visitor, team, !visit.repelled), Side(owner, mine.heroSlots, visit.repelled)});
    return visit;
}

}  // namespace localserver
