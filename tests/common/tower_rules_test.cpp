/*
 * Checks how far a player may climb the tower quickly, when the climb may be reset, which refusal
 * is given, and what a floor brings. The fixture provides the points, diamonds and floors that
 * allow it, and the tests then change one of these and ask the shared rules again.
 */
#include "common/systems/tower/tower_system.h"

#include "common/systems/tower/user_tower.h"
#include "qo_lib/lua.h"
#include "tests/common/account_test.h"

namespace {

class TowerRulesTest : public AccountTest {
protected:
    // A climb that may be swept: with two purchases a day, from the third floor up to the eighth at most.
    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(AccountTest::SetUp());
        Set("babel", "enter_max_floor", "10");
        Set("babel", "fast_num", "5");
        user->AddRewardVip(20'000);
        user->data.diamonds = 10'000;
        user->tower.bestFloor = 8;
        Climb().floor = 3;
    }
    CBabelHeroInfo& Climb() const { return user->GetBabel(); }
    const CGsBabelMgr& Rules() const { return *BabelSystem_Shared(); }
};

TEST_F(TowerRulesTest, AFastClimbEndsWithTheBestFloor) {
    const struct {
        int floor, bestFloor, floors;
    } kCases[] = {{3, 8, 5}, {5, 8, 4},  {7, 8, 2},  {8, 8, 0},  {9, 8, 0},
                  {0, 8, 0}, {9, 10, 2}, {9, 99, 2}, {10, 99, 0}};
    // The count runs from the current floor to the best one, both included, but ends after 5
    // floors or at floor 10: 3 to 8 would be six and gives 5, and 9 to 99 gives 2. It is 0 if the
    // climb has not begun or already stands at its end, as with 8 of 8.
    for (const auto& [floor, bestFloor, floors] : kCases) {
        Climb().floor = floor;
        user->tower.bestFloor = bestFloor;
        EXPECT_EQ(CGsBabelMgr::CountFastFloors(*user), floors) << floor << " of " << bestFloor;
        EXPECT_EQ(Rules().CheckFastFight(*user), floors > 0 ? kBabelOk : kBabelNothingToClimb);
    }
}

TEST_F(TowerRulesTest, EachRefusalHasItsReason) {
    EXPECT_EQ(Rules().CheckReset(*user), kBabelOk);
    Climb().floor = 1;
    EXPECT_EQ(Rules().CheckReset(*user), kBabelUntouched);
    // Even on floor 1, an enemy whose state has changed is enough for a reset.
    Climb().enemyStates[4].fury = 1;
    EXPECT_EQ(Rules().CheckReset(*user), kBabelOk);
    user->tower.resets = 99;
    EXPECT_EQ(Rules().CheckReset(*user), kBabelNoResetLeft);

    user->data.diamonds = 0;
    EXPECT_EQ(Rules().CheckFastFight(*user), kBabelLacksDiamonds);
    // The diamonds are still 0, so the number of climbs is checked before the price.
    Climb().fastFights = 99;
    EXPECT_EQ(Rules().CheckFastFight(*user), kBabelNoClimbLeft);
    ReplaceUser();
    EXPECT_EQ(Rules().CheckFastFight(*user), kBabelNoClimbs);
}

TEST_F(TowerRulesTest, WithoutItsScriptAFloorGivesTheDefaults) {
    EXPECT_GT(CGsBabelMgr::GetRewardInfo(*user, 1).gold, 0);
    // Lua fills missing values with nil, so a single nil clears all three functions.
    ASSERT_TRUE(GameScript()->RunString("GetBabelReward, GetBabelExp, GetFastBabelExpItem = nil"));
    EXPECT_EQ(CGsBabelMgr::GetRewardInfo(*user, 1).gold, 0);
    EXPECT_EQ(CGsBabelMgr::GetBabelExp(*user, 1), 100);
    EXPECT_EQ(CGsBabelMgr::GetFastBabelExpItem(*user, 1), (SReward{3000, 1}));
}

}  // namespace
