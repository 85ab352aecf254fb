/*
 * Loads the rewards for ranks in Orvik and PvE Orvik. Two tables share one loader for ranges of
 * ranks: a row names its last rank, and CRankRanges takes the first from the row before, so the
 * rows must be in ascending order. A third table has the diamonds for single ranks, which
 * ResGetTotalDiamond adds up.
 */
#include "common/data/orvik_tables.h"

#include <algorithm>

#include "common/data/rank_ranges.h"
#include "common/data/shared_tables.h"

using qo_lib::QoCsvLine;

namespace {

constexpr int kPaidRanks = 10000;

// A row of pveorvikuptopreward.csv.
struct SPveOrvikUpRewardInfo {
    // Read from the column ID, so the rank is also the key by which ResGetTotalDiamond finds the
    // row.
    int rank = 0;
    float diamonds = 0;
};

const Column<SOrvikRewardInfo> kRewardColumns[] = {
    {"ID", &SOrvikRewardInfo::id},
    {"rank", &SOrvikRewardInfo::lastRank},
    {"rewardId", &SOrvikRewardInfo::itemIds},
    {"rewardNum", &SOrvikRewardInfo::itemCounts},
    {"money", &SOrvikRewardInfo::money},
    {"diamond", &SOrvikRewardInfo::diamonds},
    {"orvik", &SOrvikRewardInfo::orvikPoints},
};

const Column<SPveOrvikUpRewardInfo> kBestRankColumns[] = {
    {"ID", &SPveOrvikUpRewardInfo::rank},
    {"diamond", &SPveOrvikUpRewardInfo::diamonds},
};

class CResTableOrvikRewardInfo : public CGameResTable<SOrvikRewardInfo> {
    // Used in the messages of LoadLine, so that the derived table reports its own name.
    virtual const char* Name() const { return "orvikreward"; }

    ERowResult LoadLine(const QoCsvLine& line, SOrvikRewardInfo& reward, bool) override {
        ReadColumns(line, kRewardColumns, reward);
        // m_ranks lives as long as the table. Without the restart, a second pass over the file
        // would continue behind its last rank and be rejected. So the row with id 1 has to be the
        // first.
        if (reward.id == 1) m_ranks.Restart();
        // Last ranks of 1, 3 and 10 give the ranges 1, 2 to 3 and 4 to 10. Another row ending at
        // 10 would be rejected, because the next range begins at 11.
        if (!m_ranks.Continue(reward)) return RejectRow("%s rank error where id = %d", Name(), reward.id);
        if (reward.itemIds.size() == reward.itemCounts.size()) return kRowAccepted;
        return RejectRow("%s.csv load error !!! rewardId.size != rewardNum.size where id = %d", Name(), reward.id);
    }

    CRankRanges m_ranks;
};

class CResTablePveOrvikRewardInfo : public CResTableOrvikRewardInfo {
    const char* Name() const override { return "pveorvikreward"; }
};

class CResTablePveOrvikUpRewardInfo : public CGameResTable<SPveOrvikUpRewardInfo> {
    ERowResult LoadLine(const QoCsvLine& line, SPveOrvikUpRewardInfo& reward, bool) override {
        ReadColumns(line, kBestRankColumns, reward);
        // The same limit as in ResGetTotalDiamond, which never asks for a rank outside 1 to 10000.
        if (reward.rank >= 1 && reward.rank <= kPaidRanks) return kRowAccepted;
        return RejectRow("pveorvikuptopreward rank error where id = %d", reward.rank);
    }
};

std::unique_ptr<CResTableOrvikRewardInfo> g_rewards;
std::unique_ptr<CResTablePveOrvikRewardInfo> g_pveRewards;
std::unique_ptr<CResTablePveOrvikUpRewardInfo> g_bestRanks;

}  // namespace

const STableSlot kOrvikRewardTable = SlotOf<g_rewards>();
const STableSlot kPveOrvikRewardTable = SlotOf<g_pveRewards>();
const STableSlot kPveOrvikBestRankTable = SlotOf<g_bestRanks>();

const SOrvikRewardInfo* ResFindOrvikRewardInfo(int rank) {
    return FindRowIf(g_rewards, [&](const SOrvikRewardInfo& row) { return CoversRank(row, rank); });
}

const SOrvikRewardInfo* ResFindPveOrvikRewardInfo(int rank) {
    return FindRowIf(g_pveRewards, [&](const SOrvikRewardInfo& row) { return CoversRank(row, rank); });
}

const std::vector<const SOrvikRewardInfo*>& ResGetAllPveOrvikReward() {
    return AllRows(g_pveRewards);
}

float ResGetTotalDiamond(int end, int start) {
    float total = 0;
    // From start 5 to end 8 this adds the ranks 6, 7 and 8; when end isn't above start, the sum is
    // 0. Clamping comes before the + 1, so a negative start begins at rank 1 and a huge one can't
    // overflow.
    for (int rank = std::clamp(start, 0, kPaidRanks) + 1; rank <= std::min(end, kPaidRanks); ++rank) {
        // A rank without a row adds nothing.
        if (const auto* reward = FindRow(g_bestRanks, static_cast<uint32_t>(rank))) total += reward->diamonds;
    }
    return total;
}
