/*
 * Reads the activities and their rewards from two tables and turns them into dated rounds. Load
 * joins each reward row to its activity by the row's id and keeps the result in m_plans. Nothing
 * about a single round is stored here: IdAt computes from the clock which round of a plan runs,
 * and packs plan and round into one id, from which Define works out the period again. Both count
 * from FirstRound, so they must agree on it and on the length of a round. Load has to succeed
 * before the other methods find anything.
 */
#include "localserver/game/activity_tables.h"

#include <algorithm>
#include <memory>

#include "common/data/npc_table.h"
#include "common/data/res_table.h"
#include "common/data/resources.h"
#include "common/systems/item/item_system.h"
#include "common/world/wire.h"
#include "qo_lib/log.h"
#include "qo_lib/time.h"

namespace localserver {
namespace {

// The upper half of the id is the row's ID and the lower half the number of the round.
constexpr int kRoundBits = 32;  // the lowest of an activity's id
constexpr uint32_t kDay = 24 * 3600;
constexpr uint32_t kRewards = 32;  // the players' records have this many bits for them

constexpr std::pair<std::string_view, Deed> kDeeds[] = {
    {"stageWin", Deed::kStageWin},
    {"recharge", Deed::kDiamondsRecharged},
    {"spend", Deed::kDiamondsSpent},
};

const Column<ActivityPlan> kPlanColumns[] = {
    {"ID", &ActivityPlan::id},
    {"kind", [](const auto& cell, auto& plan) { ReadCell(cell, plan.definition.kind); }},
    {"days", &ActivityPlan::days},
    {"counts",
     [](const auto& cell, auto& plan) {
         for (const auto& [name, deed] : kDeeds) {
             // An unknown name leaves deed unset. LoadLine then tells it from an empty cell, which
             // is allowed and means that nothing is counted.
             if (name == cell.Str()) plan.deed = deed;
         }
     }},
    {"ranking", &ActivityPlan::ranking},
    {"pictures", &ActivityPlan::pictures},
    {"name", [](const auto& cell, auto& plan) { plan.definition.name = cell.Str(); }},
    {"title", [](const auto& cell, auto& plan) { plan.definition.title = cell.Str(); }},
    {"content", [](const auto& cell, auto& plan) { plan.definition.content = cell.Str(); }},
    {"extra", [](const auto& cell, auto& plan) { plan.definition.extraText = cell.Str(); }},
    {"progress", [](const auto& cell, auto& plan) { plan.definition.progressLabel = cell.Str(); }},
};

class PlanTable : public CGameResTable<ActivityPlan> {
    ERowResult LoadLine(const qo_lib::QoCsvLine& line, ActivityPlan& plan, bool) override {
        ReadColumns(line, kPlanColumns, plan);
        if (*line["counts"].Str() && !plan.deed) return RejectRow("activity %u: nobody counts that", plan.id);
        // Load reads slots 0 to 3 of every row without looking at the size again.
        if (plan.pictures.size() != 4) return RejectRow("activity %u needs four pictures, or 0", plan.id);
        if (plan.days < 0) return RejectRow("activity %u ends before it begins", plan.id);
        return kRowAccepted;
    }
};

// The id is a hundred times the activity's, and the reward's own number.
struct RewardRow {
    static constexpr uint32_t kFactor = 100;

    uint32_t id = 0;
    std::vector<int> codes;
    std::vector<int> counts;
    SActivityReward reward;
};

const Column<RewardRow> kRewardColumns[] = {
    {"ID", &RewardRow::id},
    {"best", [](const auto& cell, auto& row) { ReadCell(cell, row.reward.bestRank); }},
    {"target", [](const auto& cell, auto& row) { ReadCell(cell, row.reward.target); }},
    {"name", [](const auto& cell, auto& row) { ReadCell(cell, row.reward.name); }},
    {"codes", &RewardRow::codes},
    {"counts", &RewardRow::counts},
};

bool IsKnown(const SReward& reward) {
    switch (reward.Kind()) {
        case ERewardKind::None:
            return false;
        case ERewardKind::Item:
            return ItemSystem_Shared()->GetItemBaseClass(reward.ItemId()) != nullptr;
        case ERewardKind::Hero:
            return ResFindNpc(reward.HeroId()) != nullptr;
        default:
            return true;
    }
}

class RewardTable : public CGameResTable<RewardRow> {
    ERowResult LoadLine(const qo_lib::QoCsvLine& line, RewardRow& row, bool) override {
        ReadColumns(line, kRewardColumns, row);
        // Row 305 is reward 5 of activity 3. Numbers run from 0 to 31, so 331 is the last possible
        // row of that activity and 332 is rejected.
        if (row.id % RewardRow::kFactor >= kRewards) return RejectRow("reward %u: its number is too high", row.id);
        // Codes and counts belong together by position, and the loop below indexes both with the
        // same i.
        if (row.codes.size() != row.counts.size()) return RejectRow("reward %u: codes without counts", row.id);
        for (size_t i = 0; i < row.codes.size(); ++i) {
            const SReward reward{row.codes[i], row.counts[i]};
            if (IsKnown(reward)) {
                row.reward.rewards.push_back(reward);
            } else {
                // An unknown reward costs only itself: the row is accepted with the others, so
                // what players are later granted has passed IsKnown.
                qo_lib::qoLog().Error("the activities' reward %u: there is no %d", row.id, reward.code);
            }
        }
        return kRowAccepted;
    }
};

// Rounds are counted from the first Monday of 2012, and change with the game's day.
uint32_t FirstRound() {
    return static_cast<uint32_t>(qo_lib::QoTime(2012, 1, 2, CROSS_DAY_HOUR, 0, 0).seconds);
}

// A number that changes with the definition.
uint8_t VersionOf(SActivityInfo definition) {
    qo_lib::QoPacket bytes(qo_lib::QoPacket::kMaxCapacity);
    bytes.BeginWrite();
    definition.Serialize(bytes);
    uint32_t sum = 1;
    // The sum may wrap, which is harmless for unsigned numbers. Only one byte of it is used, so
    // two different definitions can by chance get the same version.
    for (int i = 0; i < bytes.GetDataSize(); ++i) sum = sum * 31 + static_cast<uint8_t>(bytes.GetData()[i]);
    return static_cast<uint8_t>(sum >> 16);
}

}  // namespace

bool ActivityPlans::Load() {
    std::unique_ptr<PlanTable> plans;
    std::unique_ptr<RewardTable> rewards;
    if (!LoadTable(plans, "activities.csv", ETexts::kNone) ||
        !LoadTable(rewards, "activity_rewards.csv", ETexts::kNone)) {
        return false;
    }
    for (const ActivityPlan* row : plans->Rows()) {
        // Copied, because the tables are destroyed when Load returns.
        ActivityPlan& plan = m_plans[row->id] = *row;
        SActivityInfo& definition = plan.definition;
        const auto picture = [row](size_t slot) { return static_cast<uint8_t>(row->pictures[slot]); };
        definition.pictures = {picture(0), picture(1), picture(2), picture(3)};
        definition.hasRanking = plan.ranking != 0;
        definition.isClaimable = plan.deed.has_value();
        definition.showsProgress = !definition.progressLabel.empty();
    }
    for (const RewardRow* row : rewards->Rows()) {
        const auto plan = m_plans.find(row->id / RewardRow::kFactor);
        if (plan == m_plans.end()) {
            qo_lib::qoLog().Error("activity_rewards.csv: %u belongs to no row of activities.csv", row->id);
            // One reward without an activity makes the whole load fail, and with it the start of
            // the feature that calls Load.
            return false;
        }
        plan->second.definition.rewards[row->id % RewardRow::kFactor] = row->reward;
    }
    return true;
}

uint64_t ActivityPlans::IdAt(const ActivityPlan& plan, uint32_t time) {
    const uint32_t first = FirstRound();
    // Times before the first round count as round 0; without std::max the unsigned difference
    // would wrap to a huge number. A plan with 0 days has the single round 0, and the test also
    // avoids a division by zero. For 7 days, a time 15 days after the start gives 15 / 7 = round
    // 2, and plan 3 then has the id 3 * 2^32 + 2. Changing the days of a plan in use renumbers its
    // rounds.
    const uint32_t round = plan.days ? (std::max(time, first) - first) / (plan.days * kDay) : 0;
    return uint64_t{plan.id} << kRoundBits | round;
}

const ActivityPlan* ActivityPlans::PlanOf(uint64_t activityId) const {
    const auto found = m_plans.find(static_cast<uint32_t>(activityId >> kRoundBits));
    return found == m_plans.end() ? nullptr : &found->second;
}

std::optional<SActivityInfo> ActivityPlans::Define(uint64_t activityId) const {
    const ActivityPlan* plan = PlanOf(activityId);
    if (!plan) return std::nullopt;
    const uint32_t length = plan->days * kDay;
    SActivityInfo activity = plan->definition;
    activity.id = activityId;
    // The cast keeps the lowest 32 bits, which are the round. Round 2 of a 7-day plan starts 14
    // days after FirstRound. A lasting plan has length 0, so it starts at FirstRound and its end
    // is the highest time there is.
    activity.startTime = FirstRound() + static_cast<uint32_t>(activityId) * length;
    activity.endTime = length ? activity.startTime + length : UINT32_MAX;
    activity.keepUntil = activity.KeepUntil();
    activity.received = true;
    // Comes last, since the version is computed from the fields set above.
    activity.version = VersionOf(activity);
    return activity;
}

}  // namespace localserver
