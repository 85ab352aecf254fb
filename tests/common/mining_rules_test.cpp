/*
 * Checks the rules of mining against an account with three heroes and a plunder that runs for
 * another minute. Each test writes the player's mining record directly, moves the fake clock where
 * time matters, and reads the answer of a rule as a result code or a number. The rules look at the
 * record and the heroes' states together, so both have to agree before a check means anything.
 */
#include "common/systems/mining/mining_system.h"

#include "common/model/creature/npc.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/mining/user_mining.h"
#include "tests/common/account_test.h"
#include "tests/common/full_account.h"

namespace {

class MiningRulesTest : public AccountTest {
protected:
    void SetUp() override {
        // A fatal failure inside the base call ends that call alone; the macro stops here too,
        // before the user is touched.
        ASSERT_NO_FATAL_FAILURE(AccountTest::SetUp());
        FillAccount(*user, 3, 0);
        user->UpdateVipInfo();
        user->GetMining().plunder.endTime = GetServerTime() + 60;
    }
};

TEST_F(MiningRulesTest, AMineYieldsUntilItsTimeIsUp) {
    Set("mining", "miningMoneylow", "10");
    CGsMiningInfoOne mine;
    mine.strength = 100;
    mine.lastRewardTime = GetServerTime();
    // Ninety minutes, in seconds, while the clock counts milliseconds. At one unit a minute the
    // second hour adds 30 and the third nothing.
    mine.endTime = GetServerTime() + 5400;
    const auto yieldAfter = [&](uint64_t minutes) {
        clock.Pass(minutes * 60'000);
        CGsMiningMgr::ComputeReward(mine);
        return mine.reward;
    };
    EXPECT_DOUBLE_EQ(yieldAfter(60), 60);
    EXPECT_DOUBLE_EQ(yieldAfter(60), 90);
    EXPECT_DOUBLE_EQ(yieldAfter(60), 90);
}

TEST_F(MiningRulesTest, BoughtPlundersCountUntilTheyAreUsedUp) {
    Set("mining", "piunder_buy_count", "2");
    CUserMiningInfo& mining = user->GetMining();
    mining.plundersLeft = 0;
    EXPECT_EQ(CGsMiningMgr::CheckCanPlunder(*user), kMiningNoPlunderLeft);
    mining.plundersBought = 3;
    // Each purchase is worth two plunders by the setting above: 0 + 3 * 2 = 6.
    EXPECT_EQ(CGsMiningMgr::GetPlundersLeft(*user), 6);
    EXPECT_EQ(CGsMiningMgr::CheckCanPlunder(*user), kMiningOk);
    // The free count may go below zero to use up bought plunders: -6 + 6 leaves none.
    mining.plundersLeft = -6;
    EXPECT_EQ(CGsMiningMgr::CheckCanPlunder(*user), kMiningNoPlunderLeft);
    mining.plundersLeft = 1;
    clock.Pass(61'000);
    EXPECT_EQ(CGsMiningMgr::CheckCanPlunder(*user), kMiningPlunderEnded);
}

TEST_F(MiningRulesTest, OnlyTheHeroesOfAMineMayChangeThere) {
    const CGsMiningMgr& rules = *MiningSystem_Shared();
    EXPECT_EQ(rules.CheckOpenMining(*user, 2, 0), kMiningNoSuchKind);
    EXPECT_EQ(rules.CheckOpenMining(*user, 1, 3), kMiningNoSuchTime);
    CUserMiningInfo& mining = user->GetMining();
    for (int32_t slot = 0; slot < 3; ++slot) {
        EXPECT_EQ(rules.CheckOpenMining(*user, 1, 2), kMiningOk);
        CGsMiningInfoOne mine;
        mine.id = mine.endTime = slot + 1;
        // The third mine stays without a hero, so that hero 2 is still free below.
        mine.heroSlots[0] = slot == 2 ? kNoHero : slot;
        mining.OpenMining(std::move(mine));
    }
    EXPECT_EQ(rules.CheckOpenMining(*user, 1, 2), kMiningMinesFull);

    mining.MarkMiners();
    const LineUp first = {0, 2, kNoHero, kNoHero, kNoHero};
    EXPECT_EQ(CGsMiningMgr::CheckHeroState(*user, first), kMiningHeroIsBusy);
    // Hero 0 is busy, but in this very mine, so it may stay there; for the second mine it remains
    // taken.
    EXPECT_EQ(CGsMiningMgr::CheckHeroState(*user, mining.mines[0], first), kMiningOk);
    EXPECT_EQ(CGsMiningMgr::CheckHeroState(*user, mining.mines[1], first), kMiningHeroIsBusy);
    user->GetHeroes().GetHero(2)->stayState = kStayGarrison;
    EXPECT_EQ(CGsMiningMgr::CheckHeroState(*user, mining.mines[0], first), kMiningHeroIsBusy);
}

}  // namespace
