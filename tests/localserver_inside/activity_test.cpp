// The activities of data/activities.csv as the servers run them.

#include "common/protocol/activity.h"

#include "common/model/item/bags.h"
#include "common/model/user/user.h"
#include "tests/localserver_inside/probe.h"

namespace localserver {
namespace {

constexpr uint64_t kDayMs = 24 * 3600'000;
constexpr uint32_t kBattles = 101;
constexpr uint32_t kSpending = 103;

class ActivityServerTest : public ProbeTest {
protected:
    // The first Tick lets the servers finish what is pending at the old time, and the second lets
    // them notice the new day before the player enters.
    void ComeBackIn(int days) {
        Tick();
        clock.Pass(days * kDayMs);
        Tick();
        Enter();
    }
    static CGameUser& User() { return *Probe::Annika().user; }
    // The player's record of the latest round.
    static SActivityReceive& Record(uint32_t activity) {
        SActivityReceive* latest = nullptr;
        for (SActivityReceive& record : User().GetActivities().records) {
            // The upper 32 bits of a record's id are the activity and the lower ones count its
            // rounds, so the largest id of an activity is its latest round.
            if (record.id >> 32 == activity && (!latest || record.id > latest->id)) latest = &record;
        }
        // The player must already have a record of the activity, so call this only after Enter.
        return *latest;
    }
    static void Claim(uint64_t activityId, int32_t key) {
        Ask(c2s_activity::kTakeReward, SActivityClaim{activityId, key});
    }
};

TEST_F(ActivityServerTest, WhatHeSpendsCountsAndEachRewardIsPaidOnce) {
    Enter();
    const uint64_t id = Record(kSpending).id;
    User().AddDiamond(1000);
    const int money = User().data.money;
    // Gaining diamonds is not spending them: the claim before RemoveDiamond must pay nothing.
    Claim(id, 1);
    EXPECT_EQ(User().data.money, money);

    User().RemoveDiamond(300);
    EXPECT_EQ(Record(kSpending).progress, 300u);
    // Keys 1 and 2 are earned with 300 spent and asked for twice, yet the sum holds 3000 and 10000
    // once each. The other keys, -1 among them, add nothing.
    for (const int32_t key : {1, 1, 2, 2, 3, 4, 33, -1}) Claim(id, key);
    EXPECT_EQ(User().data.money, money + 3000 + 10000);

    ASSERT_TRUE(Start());
    Enter();
    // What was claimed must be stored, or a restart would let the player claim it again.
    Claim(id, 1);
    EXPECT_EQ(User().data.money, money + 3000 + 10000);
}

TEST_F(ActivityServerTest, WhatHeHasEarnedCanBeClaimedForFifteenDaysAfterTheEnd) {
    Enter();
    const uint64_t id = Record(kSpending).id;
    User().AddDiamond(1000);
    User().RemoveDiamond(50);
    ComeBackIn(14);
    const uint64_t next = Record(kSpending).id;
    // Fourteen days later the next round has begun, with an id one higher and its own progress
    // from zero.
    EXPECT_EQ(next, id + 1);
    EXPECT_EQ(Record(kSpending).progress, 0u);

    User().RemoveDiamond(50);
    const int money = User().data.money;
    // The 50 spent in the old round still earn key 1. The same 50 spent in the new round earn
    // nothing once thirty more days have passed, because that claim comes too late.
    Claim(id, 1);
    EXPECT_EQ(User().data.money, money + 3000);
    ComeBackIn(30);
    Claim(next, 1);
    EXPECT_EQ(User().data.money, money + 3000);
}

TEST_F(ActivityServerTest, BattlesCountForOneDay) {
    Enter();
    const uint64_t id = Record(kBattles).id;
    Count(Probe::Annika(), Deed::kStageWin, 1, 3);
    Claim(id, 1);
    Claim(id, 2);
    EXPECT_TRUE(Record(kBattles).IsReceive(1));
    EXPECT_FALSE(Record(kBattles).IsReceive(2));

    ComeBackIn(1);
    // Yesterday's battle doesn't help today. The same deed has to be counted again before key 2 is
    // given.
    Claim(id, 2);
    EXPECT_FALSE(Record(kBattles).IsReceive(2));
    Count(Probe::Annika(), Deed::kStageWin, 1, 3);
    Claim(id, 2);
    EXPECT_TRUE(Record(kBattles).IsReceive(2));
}

TEST_F(ActivityServerTest, BattlesOfTheLastDayGiveNothingOnTheDaysAfterTheEnd) {
    Enter();
    const uint64_t id = Record(kBattles).id;
    Count(Probe::Annika(), Deed::kStageWin, 1, 3);
    Claim(id, 1);
    servers.Stop();
    clock.Pass(8 * kDayMs);
    ASSERT_TRUE(Start());
    Enter();
    Claim(id, 2);
    // The record is looked up by its id, since Record would return a newer round if one had begun
    // during the eight days.
    EXPECT_TRUE(User().GetActivities().GetActivityData(id)->IsReceive(1));
    EXPECT_FALSE(User().GetActivities().GetActivityData(id)->IsReceive(2));
}

TEST_F(ActivityServerTest, TheBestAreRewardedByMailOnceEvenIfTheServersWereOff) {
    const auto letters = [] {
        const std::string title = "TOLD_EVENT_104";
        int count = 0;
        for (const char* shelf : {"mail.boxes", "mail.waiting"}) {
            for (const auto& [key, bytes] : Probe::running->GetRealm().database.All(shelf)) {
                // Both shelves are searched, so a letter counts whether it is in a box or still
                // waiting. Moving on by one after a match keeps the search from finding the same
                // letter again.
                for (size_t at = 0; (at = bytes.find(title, at)) != std::string::npos; ++at) ++count;
            }
        }
        return count;
    };
    Enter();
    EXPECT_EQ(letters(), 0);
    servers.Stop();
    clock.Pass(30 * kDayMs);
    // The first start sends the letter for the round that ended while the servers were off. The
    // second must find it already sent, so the count stays at one.
    for (int start = 0; start < 2; ++start) {
        ASSERT_TRUE(Start());
        Enter();
        Tick();
        EXPECT_EQ(letters(), 1);
    }
    ComeBackIn(7);
    Tick();
    // Seven days later another round has ended with the servers running, and it adds exactly one
    // letter.
    EXPECT_EQ(letters(), 2);
}

}  // namespace
}  // namespace localserver
