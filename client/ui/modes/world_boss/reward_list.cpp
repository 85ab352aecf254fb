/*
 * Builds the list of rewards for the current boss. CollectRows puts the last blow first, then the
 * ranks of the boss's weekday in ascending order, then taking part, and works out the amounts for
 * the current user. FillRow lays a row out, with its icons lined up at the right. The rows are
 * calculated once per call, so later changes to the user or the boss need a new call.
 */
#include "client/ui/modes/world_boss/reward_list.h"

#include <algorithm>
#include <vector>

#include "client/systems/world_boss_client.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/kit/reward_icon.h"
#include "common/data/world_boss_tables.h"
#include "common/expr/game_expression.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"
#include "engine/widgets/image_view.h"

using namespace engine;

namespace {

enum RowTag { kText = 52, kPicture = 55 };

constexpr float kRightEdge = 392;
constexpr float kStep = 80;
constexpr float kIconScale = 0.72f;
constexpr float kTextWidth = 132;

struct WorldBossRewardUI {
    std::string text;
    std::string picture;  // in place of the text
    std::vector<SReward> rewards;
};

// Codes and amounts belong together by index, so there must be at least as many amounts as codes.
// The amounts are formulas, evaluated with the user as their content.
std::vector<SReward> Evaluate(const std::vector<int>& codes, const std::vector<qo_lib::QoExpr*>& amounts) {
    std::vector<SReward> rewards;
    for (size_t i = 0; i < codes.size(); ++i) {
        rewards.push_back({codes[i], GameExpr()->GetExprInteger(amounts[i], SExprContent(GetUser()))});
    }
    return rewards;
}

WorldBossRewardUI RankRow(const SWorldBossRewardInfo& reward) {
    WorldBossRewardUI row;
    const bool isOneRank = reward.firstRank == reward.lastRank;
    // Ranks 4 to 10 give "4-10" between the two texts, while a range from 1 to 1 gives just "1". A
    // single rank may also have a picture, which FillRow shows in place of the text.
    row.text = LanStringFind("UI_WORLDBOSS_TOP_INFO1") + std::to_string(reward.firstRank) +
               (isOneRank ? "" : "-" + std::to_string(reward.lastRank)) + LanStringFind("UI_WORLDBOSS_TOP_INFO2");
    if (isOneRank) row.picture = reward.icon;
    row.rewards = Evaluate(reward.rewardIcons, reward.rewardNums);
    return row;
}

std::vector<WorldBossRewardUI> CollectRows() {
    const SWorldBossInfo* boss = WorldBossSystem()->GetBoss();
    std::vector<const SWorldBossRewardInfo*> ranks;
    for (const SWorldBossRewardInfo* reward : ResGetAllWorldBossReward()) {
        if (reward->weekday == WorldBossSystem()->GetBossWeekday()) ranks.push_back(reward);
    }
    // Entries that start at the same rank keep the order of the table.
    std::stable_sort(ranks.begin(), ranks.end(), [](const SWorldBossRewardInfo* a, const SWorldBossRewardInfo* b) {
        return a->firstRank < b->firstRank;
    });

    std::vector<WorldBossRewardUI> rows;
    rows.push_back({LanStringFind("UI_WORLDBOSS_TOP_INFO_KILL"), {}, {}});
    // Without a boss the rows for the last blow and for taking part remain, but have no rewards.
    if (boss) rows.back().rewards = Evaluate(boss->killIcons, boss->killNums);
    for (const SWorldBossRewardInfo* reward : ranks) rows.push_back(RankRow(*reward));
    rows.push_back({LanStringFind("UI_WORLDBOSS_TOP_INFO_PART"), {}, {}});
    if (boss) rows.back().rewards = Evaluate(boss->partIcons, boss->partNums);
    return rows;
}

void FillRow(CWidgets& cell, const WorldBossRewardUI& row) {
    cell.Show(kText, row.picture.empty());
    cell.Show(kPicture, !row.picture.empty());
    cell.SetText(kText, row.text);
    FitWidth(cell.Get(kText), kTextWidth);
    if (!row.picture.empty()) cell.Get<ImageView>(kPicture).SetFrame(row.picture);

    // The place of the first icon's right edge, chosen so that the last one ends at 392. Three
    // rewards end at 232, 312 and 392; a single one ends at 392.
    float right = kRightEdge - kStep * static_cast<float>(row.rewards.size()) + kStep;
    for (const SReward& reward : row.rewards) {
        if (const Ref<Widget> icon = CreateRewardIcon(reward)) {
            // Turns the right edge into the centre of the scaled icon: 100 wide at scale 0.72 and
            // ending at 232, it is centred at 196.
            const float middle = right - icon->Width() * kIconScale / 2;
            cell.Root()->Add(icon, At(middle, cell.Root()->Height() / 2).Scale(kIconScale));
        }
        // Moves on even if no icon could be made, which leaves a gap but keeps the others in
        // place.
        right += kStep;
    }
}

}  // namespace

CGridList* ShowWorldBossRewards(Node& panel) {
    const Ref<Widget> sample = LoadGameLayout("res/worldboss_reward.ExportJson");
    if (!sample) return nullptr;
    const std::vector<WorldBossRewardUI> rows = CollectRows();
    // The callback holds its own copy of the rows, because the local ones are gone when this
    // function returns.
    CGridList* list =
        CGridList::InPlaceOf(panel, *sample, [rows](CWidgets& cell, int index) { FillRow(cell, rows[index]); });
    list->Refill(rows.size());
    return list;
}
