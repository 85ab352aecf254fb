/*
 * Checks who may claim an activity reward and when, and what a ranking tells a player. The claim
 * tests hold a receive record against an activity with three rewards, first by progress and then
 * day by day on the test clock. The ranking test sorts a list, writes it for one user and reads it
 * back into an empty activity.
 */
#include "common/systems/activity/activity_system.h"

#include "common/model/user/user.h"
#include "common/systems/activity/user_activities.h"
#include "common/world/world.h"
#include "tests/common/packet_bytes.h"
#include "tests/common/rules_test.h"

namespace {

class ActivityRules : public RulesTest {};

// Keys 1 to 3 share the target 5, so asking for key 4 or -1 asks for a reward that is absent.
SActivityInfo MakeActivity(uint8_t kind) {
    SActivityInfo activity;
    activity.kind = kind;
    activity.isClaimable = activity.received = true;
    for (int key = 1; key <= 3; ++key) activity.rewards[key].target = 5;
    return activity;
}

TEST_F(ActivityRules, ARewardCanBeClaimedOnceItsTargetIsReached) {
    SActivityReceive record;
    record.progress = 4;
    SActivityInfo activity = MakeActivity(1);
    EXPECT_FALSE(CGameSystemActivity::CheckGetReward(activity, 3, record));
    record.progress = 5;
    EXPECT_TRUE(CGameSystemActivity::CheckGetReward(activity, 3, record));
    EXPECT_FALSE(CGameSystemActivity::CheckGetReward(activity, 4, record));
    EXPECT_FALSE(CGameSystemActivity::CheckGetReward(activity, -1, record));
    // Progress still meets the target, so this refusal comes from the flag alone.
    activity.isClaimable = false;
    EXPECT_FALSE(CGameSystemActivity::CheckGetReward(activity, 3, record));
}

TEST_F(ActivityRules, DailyRewardsAreClaimedOneADayAndInOrder) {
    for (const uint8_t kind : {2, 21}) {
        const SActivityInfo activity = MakeActivity(kind);
        SActivityReceive record;
        record.progress = 5;
        for (int day = 1; day <= 3; ++day) {
            for (int key = 1; key <= 3; ++key) {
                // Both conditions are needed: on day 2, key 1 drops out as received, key 3 as too
                // early, and key 2 remains.
                const bool mayTake =
                    !record.IsReceive(key) && CGameSystemActivity::CheckGetReward(activity, key, record);
                EXPECT_EQ(mayTake, key == day) << key << " on day " << day;
            }
            record.AddReceive(day);
            // Taking a reward closes the next one until a full day has passed; on day 3 this asks
            // for key 4, which does not exist.
            EXPECT_FALSE(CGameSystemActivity::CheckGetReward(activity, day + 1, record));
            clock.Pass(24 * 3600'000);
        }
    }
}

TEST_F(ActivityRules, ARankingTellsTheFirstThreeAndThePlayersOwnPlace) {
    SActivityInfo ranking;
    // Sorted by value this becomes c, d, e and then the user's row, which puts id 9 in fourth
    // place with 5 points.
    ranking.top = {{5, "e", 10}, {3, "c", 20}, {4, "d", 20}, {9, "old name", 5}};
    ranking.SortTopInfo();
    CGameUser* user = World()->CreateUser();
    user->account.dbId = 9;
    user->name = "new name";

    SActivityInfo told;
    ASSERT_TRUE(Reads(Written(FORM(ranking.SerializeTop, user)), FORM(told.SerializeTop, nullptr)));
    ASSERT_EQ(told.top.size(), 3u);
    EXPECT_EQ(told.top[0].name + told.top[1].name + told.top[2].name, "cde");
    EXPECT_EQ(told.ownRank, 4u);
    EXPECT_EQ(told.ownValue, 5u);

    // Without c the user moves up to third and is listed by the current name, not the one stored
    // in the row.
    ranking.top.erase(ranking.top.begin());
    ASSERT_TRUE(Reads(Written(FORM(ranking.SerializeTop, user)), FORM(told.SerializeTop, nullptr)));
    EXPECT_EQ(told.top[2].name, "new name");
}

}  // namespace
