/*
 * Shows how the last boss fight ended and lets the player take the reward. init creates the list
 * of the best players once, and Reload fills everything from WorldBossSystem. The list's rows are
 * read by index from the system's current ranking, so Reload needs a successful init and must run
 * again when the ranking changes, or the number of rows no longer fits.
 */
#include "client/systems/world_boss_client.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/kit/text_tools.h"
#include "client/ui/modes/world_boss/pages.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"

using namespace engine;

namespace {

enum WidgetTag { kDigits = 10, kOwnRank = 14, kKiller = 16, kBest = 21, kReward = 22, kRewardText = 23, kTotal = 30 };
enum RowTag { kRank = 56, kName = 57, kDamage = 58 };

constexpr Color kOwnRow{255, 230, 90};
constexpr float kNameWidth = 180;

}  // namespace

bool CWorldBossWaitPage::init() {
    const Ref<Widget> layout = LoadGameLayout("res/worldboss_wait.ExportJson");
    const Ref<Widget> row = LoadGameLayout("res/worldboss_top.ExportJson");
    if (!layout || !row) return false;
    SetRoot(Add(layout));
    SetSize(layout->GetSize());
    m_best = CGridList::InPlaceOf(Get(kBest), *row, [this](CWidgets& cell, int index) { FillRow(cell, index); });
    OnTap(kReward, [] { WorldBossSystem()->Send_GetReward(); });
    return HasAllWidgets();
}

void CWorldBossWaitPage::Reload() {
    if (!GetUser()) return;
    const SWorldBossWait& wait = WorldBossSystem()->GetWait();
    const uint32_t rank = WorldBossSystem()->GetFight().rank;
    SetText(kKiller, wait.killer.empty() ? LanStringFind("UI_WORLDBOSS_NO_KILLER") : wait.killer);
    // Rank 0 stands for a player who isn't in the ranking.
    SetText(kOwnRank, rank == 0 ? LanStringFind("UI_WORLDBOSS_TOP_NOTIN") : std::to_string(rank));
    SetText({kTotal, kDigits}, numToThreeString(GetUser()->worldBoss.lastResult));
    m_best->Refill(wait.best.size());
    ReloadGetReward();
}

// Tells three cases apart. Without a rank there is no reward; with a rank it can be taken as long
// as HasReward says so, and counts as taken afterwards. The button works only in the second case.
void CWorldBossWaitPage::ReloadGetReward() {
    const bool isRanked = WorldBossSystem()->GetFight().rank != 0;
    const bool mayTake = isRanked && WorldBossSystem()->HasReward();
    const char* taken = isRanked ? "UI_WORLDBOSS_REWARD_TAKEN" : "UI_WORLDBOSS_REWARD_NONE";
    SetText(kRewardText, LanStringFind(mayTake ? "UI_WORLDBOSS_REWARD_TAKE" : taken));
    Allow(kReward, mayTake);
}

void CWorldBossWaitPage::FillRow(CWidgets& row, int index) const {
    const WorldBossRanking& entry = WorldBossSystem()->GetWait().best[index];
    row.SetText(kRank, std::to_string(entry.rank));
    row.SetText(kName, entry.name);
    row.SetText(kDamage, numToThreeString(entry.damage));
    FitWidth(row.Get(kName), kNameWidth);
    // The player's own row is recognised by its address, not by name or rank. That works only
    // while entry is a reference into the same list that GetUserRank points into; a copy would
    // never match.
    if (&entry != WorldBossSystem()->GetUserRank(*GetUser())) return;
    for (const int tag : {kRank, kName, kDamage}) row.Get(tag).SetColor(kOwnRow);
}
