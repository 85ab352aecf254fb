/*
 * Loads the unchanged assets before each test and follows references from one table to another. A
 * level, a weekday or a road between cities must find its counterpart, so a row added to one table
 * may need another elsewhere.
 */
#include <algorithm>

#include "common/data/camp_war_tables.h"
#include "common/data/level_tables.h"
#include "common/data/map_table.h"
#include "common/data/npc_table.h"
#include "common/data/world_boss_tables.h"
#include "tests/common/tables_test.h"

namespace {

// What one table of the assets names must stand in the other.
class SampleTables : public TablesTest {
    void SetUp() override { ASSERT_TRUE(Init()); }
};

TEST_F(SampleTables, EveryLevelHasItsRows) {
    for (uint16_t level = 1; level <= GetRoleMaxLevel(); ++level) {
        EXPECT_TRUE(ResFindUserUpLevelInfo(level) && ResFindHeroUpLevelInfo(level) && ResFindWorldBossMaxDmgInfo(level))
            << level;
    }
}

TEST_F(SampleTables, EveryWeekdayHasItsBoss) {
    // Seven days in a row, in steps of 86400 seconds, touch each weekday once, whatever day the
    // count begins on.
    for (int daysBack = 0; daysBack < 7; ++daysBack) {
        const SWorldBossInfo* boss = ResFindWoldBossInfo(daysBack * 86400);
        ASSERT_TRUE(boss && ResFindWoldBossRewardInfo(1, daysBack * 86400)) << daysBack;
        EXPECT_TRUE(ResFindNpc(boss->bossId) && ResFindMapInfo(boss->mapId)) << boss->id;
    }
}

TEST_F(SampleTables, EveryRoadOfTheCampWarLeadsBack) {
    std::vector<std::array<int, 3>> there, back;
    for (const SCampWarCityInfo* city : ResGetAllCampWarCity()) {
        for (size_t road = 0; road < city->linkTags.size(); ++road) {
            // A road from city 1 to 2 with tag 9 gives {1, 2, 9} here and {2, 1, 9} in the other
            // list. The lists agree, in any order, only if city 2 has a road to 1 with the same
            // tag.
            there.push_back({city->id, city->linkedCities[road], city->linkTags[road]});
            back.push_back({city->linkedCities[road], city->id, city->linkTags[road]});
        }
    }
    EXPECT_FALSE(there.empty());
    EXPECT_TRUE(std::is_permutation(there.begin(), there.end(), back.begin()));
}

}  // namespace
