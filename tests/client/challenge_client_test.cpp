// The time-limited challenge against the local servers, without its window.

#include "tests/client/stage_fight_test.h"

namespace {

class ChallengeTest : public StageFightTest {
protected:
    static constexpr int32_t kFirstTarget = 301;

    // Tries both ways in, the bare message to the server and the client's own call, and neither
    // may open a map.
    void ExpectClosed(int32_t stageId, int mapType) {
        Demand(c2s_battle::kEnter, stageId, int32_t{mapType});
        EXPECT_FALSE(Map()) << stageId << " as " << mapType;
        BattleSystem()->EnterBattle(stageId, mapType, {{0, kNoHero, kNoHero, kNoHero, kNoHero}, {}});
        Settle();
        EXPECT_FALSE(Map()) << stageId << " as " << mapType;
    }
};

// The first target is won undisturbed, the others with a broken connection.
TEST_F(ChallengeTest, AWinCountsOnceWhateverHappensToTheConnection) {
    for (uint8_t target = 0; target < 3; ++target) {
        ASSERT_TRUE(Enter(kFirstTarget + target, kMapStageLike));
        clock.Pass(60'000);
        if (target == 1) ASSERT_TRUE(servers.Drop(kRole));  // the report is lost with it
        if (target == 2) ASSERT_TRUE(DropConnection());     // the report waits for the next one
        ShowResult(3);
        if (target > 0)
            ASSERT_TRUE(AwaitOverTime(80, [=] { return GetUser()->IsKUSOFinished(target); }) && AwaitReconnect());
        Leave();
        ASSERT_TRUE(Settle());
        EXPECT_TRUE(GetUser()->IsKUSOFinished(target));
        // The user comes from the server again. If the repeated report had counted twice, the next
        // target would be finished too.
        ASSERT_TRUE(DropConnection() && AwaitReconnect());
        EXPECT_FALSE(GetUser()->IsKUSOFinished(target + 1));
    }
}

TEST_F(ChallengeTest, OnlyTheNextTargetIsOpenAndOnlyInTime) {
    // Closed for three reasons: the second target comes too early, the first has the wrong map
    // type, and stage 1 is no target.
    ExpectClosed(kFirstTarget + 1, kMapStageLike);
    ExpectClosed(kFirstTarget, kMapElite);
    ExpectClosed(1, kMapStageLike);
    ASSERT_TRUE(Win(kFirstTarget, 3, kMapStageLike));
    // A target that has been won does not open again.
    ExpectClosed(kFirstTarget, kMapStageLike);
    // After more than a day the challenge is over, even for the target that was next.
    clock.Pass(25 * 3600'000);
    ASSERT_TRUE(Settle());
    ExpectClosed(kFirstTarget + 1, kMapStageLike);
}

}  // namespace
