/*
 * Loads the world boss tables and answers which boss and which rank reward belong to a weekday,
 * and how much damage a level allows. Each table has its own global pointer, which a slot constant
 * exposes and the lookups read. The boss and reward lookups first turn an offset in seconds into a
 * weekday through the server's clock, then search the rows for it. The loaders reject rows whose
 * icon and number lists differ in length, so that the two can be read in parallel.
 */
#include "common/data/world_boss_tables.h"

#include <utility>

#include "common/data/rank_ranges.h"
#include "common/data/shared_tables.h"
#include "common/world/game_host.h"
#include "qo_lib/time.h"

using qo_lib::QoCsvLine;

namespace {

const Column<SWorldBossInfo> kBossColumns[] = {
    {"ID", &SWorldBossInfo::id},
    {"day", &SWorldBossInfo::weekday},
    {"headIcon", &SWorldBossInfo::headIcon},
    {"desc", &SWorldBossInfo::description},
    {"recommend", &SWorldBossInfo::recommendation},
    {"bossId", &SWorldBossInfo::bossId},
    {"mapId", &SWorldBossInfo::mapId},
    {"rewardKillIcon", &SWorldBossInfo::killIcons},
    {"rewardKillNum", &SWorldBossInfo::killNums},
    {"rewardKill", &SWorldBossInfo::killRewards},
    {"rewardPartIcon", &SWorldBossInfo::partIcons},
    {"rewardPartNum", &SWorldBossInfo::partNums},
    {"rewardPart", &SWorldBossInfo::partRewards},
};

const Column<SWorldBossRewardInfo> kRewardColumns[] = {
    {"ID", &SWorldBossRewardInfo::id},
    {"day", &SWorldBossRewardInfo::weekday},
    {"rank", &SWorldBossRewardInfo::lastRank},
    {"rewardIcon", &SWorldBossRewardInfo::rewardIcons},
    {"rewardNum", &SWorldBossRewardInfo::rewardNums},
    {"reward", &SWorldBossRewardInfo::rewards},
    {"Icon", &SWorldBossRewardInfo::icon},
};

const Column<SWorldBossMaxDmgInfo> kDamageColumns[] = {
    {"ID", &SWorldBossMaxDmgInfo::id},
    {"level", &SWorldBossMaxDmgInfo::level},
    {"maxdmg", &SWorldBossMaxDmgInfo::maxDamage},
};

// Returns the result of RejectRow, so a loader can report the mismatch and leave in one statement.
// The reward argument is the common prefix of both column names: "rewardKill" gives rewardKillIcon
// and rewardKillNum in the message.
ERowResult RejectUneven(const char* file, const char* reward, int id) {
    return RejectRow("%s load error !!! %sIcon.size != %sNum.size where id = %d", file, reward, reward, id);
}

class CResTableWorldBossInfo : public CGameResTable<SWorldBossInfo> {
    ERowResult LoadLine(const QoCsvLine& line, SWorldBossInfo& boss, bool) override {
        constexpr const char* kFile = "worldbossinfo.csv";
        ReadColumns(line, kBossColumns, boss);
        if (boss.killIcons.size() != boss.killNums.size()) return RejectUneven(kFile, "rewardKill", boss.id);
        if (boss.partIcons.size() != boss.partNums.size()) return RejectUneven(kFile, "rewardPart", boss.id);
        return kRowAccepted;
    }
};

// Its members carry state from one row to the next, so the order of rows in the file matters: the
// rows of one weekday must stand together, with their ranks in sequence.
class CResTableWorldBossRewardInfo : public CGameResTable<SWorldBossRewardInfo> {
    ERowResult LoadLine(const QoCsvLine& line, SWorldBossRewardInfo& reward, bool) override {
        ReadColumns(line, kRewardColumns, reward);
        // The exchange stores the new weekday and hands back the previous one, so the ranks start
        // again exactly when the day changes. A first row for day 0 equals the initial m_weekday
        // and simply uses the fresh m_ranks.
        if (std::exchange(m_weekday, reward.weekday) != reward.weekday) m_ranks.Restart();
        if (!m_ranks.Continue(reward)) return RejectRow("worldbossreward rank error where id = %d", reward.id);
        if (reward.rewardIcons.size() == reward.rewardNums.size()) return kRowAccepted;
        return RejectUneven("worldbossreward.csv", "reward", reward.id);
    }

    uint8_t m_weekday = 0;
    CRankRanges m_ranks;
};

using CResTableWorldBossMaxDmgInfo = CColumnTable<SWorldBossMaxDmgInfo, kDamageColumns>;

std::unique_ptr<CResTableWorldBossInfo> g_bosses;
std::unique_ptr<CResTableWorldBossRewardInfo> g_rewards;
std::unique_ptr<CResTableWorldBossMaxDmgInfo> g_damageLimits;

// Widening to 64 bits before the subtraction keeps it from wrapping. With 3600 seconds back, a
// server time of 00:30 on Monday gives Sunday, which is 0.
int Weekday(int secondsBack) {
    return qo_lib::QoTime(static_cast<time_t>(int64_t{GetServerTime()} - secondsBack)).weekday;
}

}  // namespace

const STableSlot kWorldBossTable = SlotOf<g_bosses>();
const STableSlot kWorldBossRewardTable = SlotOf<g_rewards>();
const STableSlot kWorldBossDamageTable = SlotOf<g_damageLimits>();

const SWorldBossInfo* ResFindWoldBossInfo(int secondsBack) {
    // Taken once before the search, so that every row is compared with the same day even if
    // midnight passes meanwhile.
    const int weekday = Weekday(secondsBack);
    return FindRowIf(g_bosses, [&](const SWorldBossInfo& boss) { return boss.weekday == weekday; });
}

const SWorldBossRewardInfo* ResFindWoldBossRewardInfo(int rank, int secondsBack) {
    const int weekday = Weekday(secondsBack);
    return FindRowIf(g_rewards, [&](const auto& row) { return row.weekday == weekday && CoversRank(row, rank); });
}

const std::vector<const SWorldBossRewardInfo*>& ResGetAllWorldBossReward() {
    return AllRows(g_rewards);
}

const SWorldBossMaxDmgInfo* ResFindWorldBossMaxDmgInfo(uint16_t level) {
    // The level has to match exactly; a level without its own row does not fall back to a lower
    // one.
    return FindRowIf(g_damageLimits, [&](const SWorldBossMaxDmgInfo& limit) { return limit.level == level; });
}
