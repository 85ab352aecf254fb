// How the campaign's fights begin to count, what a victory shows, and how the player leaves. A victory is reported as
// soon as its result is shown.

#include "client/scene/battle/battle_mode.h"
#include "client/systems/battle_client.h"
#include "client/systems/shop_client.h"
#include "common/data/language.h"
#include "common/data/level_tables.h"
#include "common/data/resources.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/systems/explore/explore_system.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/events.h"

namespace {

// The kinds of running activity that raise the enemies' gold.
constexpr int kStageActivity = 1;
constexpr int kExploreActivity = 6;

// The level the user reaches with the gained experience. Each row's needExp is the price of the
// next level and is taken off on the way. At level 10 with 80, a gain of 150 makes 230; if the
// rows ask 100 and then 120, 130 and then 10 are left, and the answer is 12. It stops at the
// maximum level or at a missing row.
int LevelWith(const CGameUser& user, int64_t gained) {
    int64_t exp = user.data.exp + gained;
    int level = user.GetLevel();
    const SUserUpLevelInfo* row = ResFindUserUpLevelInfo(level);
    while (row && level < GetRoleMaxLevel() && exp >= row->needExp) {
        exp -= row->needExp;
        row = ResFindUserUpLevelInfo(++level);
    }
    return level;
}

// The lent hero earns nothing and therefore isn't shown.
SBattleMode::SResult DescribeWin(const CMap& map) {
    const CGameUser& user = *map.user;
    const UserBattle& battle = user.GetBattle();
    const bool isStage = map.type == kMapGeneral || map.type == kMapElite;
    SBattleMode::SResult result;
    // Adds the fight's experience itself, so this must run before the user's own data include it,
    // or it would count twice. Heroes are capped by the level the user will have after the win.
    result.level = result.heroLevelCap = LevelWith(user, battle.enterValues[SBattleEntry::kUserExp]);
    result.showsRewards = result.showsStars = isStage;
    result.mayRepeat = isStage && map.stage && map.stage->type == kStageBoss;

    const LineUp& lineUp = battle.lineUps[UserBattle::LineUpFor(map.type)];
    // Walks the line-up backwards, so the hero of the last slot is listed first.
    for (auto slot = lineUp.rbegin(); slot != lineUp.rend(); ++slot) {
        // Slot values from kMaxHeroes up are no index into the user's heroes and are passed over,
        // as are slots whose hero isn't found.
        const CGameNpc* hero = *slot < CHeroContainer::kMaxHeroes ? user.GetHeroes().GetHero(*slot) : nullptr;
        if (hero) result.heroes.push_back({hero, battle.enterValues[SBattleEntry::kHeroExp]});
    }
    // Drops are listed wave by wave without merging, so an item dropped in two waves appears
    // twice.
    for (const auto& wave : battle.waveDrops) {
        for (const UserBattle::Drop& drop : wave) result.items.push_back({drop.itemId, drop.count});
    }
    return result;
}

std::vector<std::string> TellGains(const CMap& map, bool won) {
    if (!won) return {};
    const auto& values = map.user->GetBattle().enterValues;
    return {FormatText(LanStringFind("END_ADD_EXP"), values[SBattleEntry::kHeroExp]),
            FormatText(LanStringFind("END_ADD_GOLD"), values[SBattleEntry::kGold])};
}

// Passes the outcome on as given, so a call with a loss reports a loss. A map without a stage has
// no id to report and sends nothing.
void ReportWin(const CMap& map, bool won) {
    if (map.stage) BattleSystem()->SenderEndBattle(won, map.stage->id, map.stars, map.type);
}

// The server counts the victories until the travelling merchant comes, so it must know about this one first.
void ReportStage(const CMap& map, bool won) {
    ReportWin(map, won);
    if (ShopSystem()) ShopSystem()->OnSendCheckManCome();
}

void Leave(const CMap& map, SBattleMode::ELeave how) {
    const uint32_t stageId = map.stage ? static_cast<uint32_t>(map.stage->id) : 0;
    // The last three values say whether the stage is to be repeated, whether a star was earned,
    // and whether the player goes somewhere other than the city. Without a stage the id is 0.
    Broadcast(EVENT_PVE_OUT_BATTLE, map.user, stageId, map.stars, int{map.type}, how == SBattleMode::kLeaveToRepeat,
              map.stars > 0, how != SBattleMode::kLeaveToCity);
}

// The settings that the four modes share. The functions below call it first and then replace or
// add fields; called last, it would put ReportWin back over ReportStage.
void DescribeMode(SBattleMode& mode) {
    mode.hasStage = true;
    mode.result = DescribeWin;
    mode.gains = TellGains;
    mode.onResultShown = ReportWin;
    mode.leave = Leave;
}
void DescribeStage(SBattleMode& mode) {
    DescribeMode(mode);
    mode.onResultShown = ReportStage;
    mode.goldActivity = kStageActivity;
}
void DescribeExploration(SBattleMode& mode) {
    DescribeMode(mode);
    mode.goldActivity = kExploreActivity;
    mode.enemyLevels = [](const CMap& map, int wave) {
        // The levels depend on the stage, so a map without one gives an empty list.
        return map.stage ? CGameSystemExplore::GetEnemyLv(*map.user, *map.stage, wave) : std::vector<int>();
    };
}

const RegisterBattleMode g_general(kMapGeneral, DescribeStage);
const RegisterBattleMode g_elite(kMapElite, DescribeStage);
const RegisterBattleMode g_explore(kMapExplore, DescribeExploration);
const RegisterBattleMode g_stageLike(kMapStageLike, DescribeMode);

}  // namespace
