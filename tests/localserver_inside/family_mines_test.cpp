/*
 * Follows the weekly war for the family mines through requests and a clock that jumps by days. A
 * family applies for a mine, wins it on the day of the war by beating its guards or because nobody
 * defends it, and can collect its daily reward a day later. The tests tell the owner by that
 * reward: DayReward must equal the mine's Yield, or 0 for a family without one. The order of the
 * days matters, since each jump starts where the last one ended.
 */
#include "common/model/user/user.h"
#include "common/protocol/family.h"
#include "common/protocol/mining.h"
#include "common/systems/family/family.h"
#include "common/systems/mining/family_mine.h"
#include "common/systems/mining/mining_system.h"
#include "tests/localserver_inside/probe.h"

namespace localserver {
namespace {

constexpr LineUp kTeam = {0, 1, 2, 3, 4};
// These are places, which Yield first turns into a kind of mine before it looks up the money.
constexpr int32_t kSilver = 0;
constexpr int32_t kDiamond = 4;

// Leona and Robert lead a family each.
class FamilyMinesServerTest : public ProbeTest {
protected:
    void SetUp() override {
        ProbeTest::SetUp();
        ASSERT_TRUE(servers.AddRole("annika", kVeteransServer, "Leona"));
        ASSERT_TRUE(servers.AddAccount("robert", kPassword) && servers.AddRole("robert", kVeteransServer, "Robert"));
        // Both players must have entered before requests can be sent in their names.
        Return();
        AskAs("Leona", c2s_family::kCreate, +"Otters", +"emblem_2.png");
        AskAs("Robert", c2s_family::kCreate, +"Badgers", +"emblem_3.png");
    }

    void Return() {
        m_leona = Enter("annika", kVeteransServer);
        m_robert = Enter("robert", kVeteransServer);
    }
    // Makes a single jump, lets one tick handle what fell due meanwhile, and then has both leaders
    // enter again.
    void StayAway(uint64_t days) {
        clock.Pass(days * 24 * 3600'000);
        Tick();
        Return();
    }
    // No battle is computed: the request itself claims the victory over each of the three guards.
    void BeatGuards(const char* name, int32_t place) {
        for (uint64_t guard = 1; guard <= 3; ++guard) {
            AskAs(name, c2s_mining::kStartFamilyFight, place, guard, kTeam);
            AskAs(name, c2s_mining::kFamilyFought, true, place, guard);
            clock.Pass(31'000);
        }
    }
    // Measures the reward as the difference in gold, so a refused request shows as 0.
    static int DayReward(const char* name) {
        const int gold = Find(name).user->data.money;
        AskAs(name, c2s_mining::kTakeDayReward);
        return Find(name).user->data.money - gold;
    }
    static int Yield(int32_t place) {
        return MiningSystem_Shared()->GetFamilyMineKinds()[KindOfFamilyMine(place)].dailyMoney;
    }

private:
    Visit m_leona;
    Visit m_robert;
};

TEST_F(FamilyMinesServerTest, MinesPassFromFamilyToFamily) {
    AskAs("Leona", c2s_mining::kApply, kSilver);
    AskAs("Robert", c2s_mining::kApply, kDiamond);
    StayAway(5);  // until Saturday noon: the war is on
    BeatGuards("Leona", kSilver);
    BeatGuards("Robert", kDiamond);
    StayAway(1);
    EXPECT_EQ(DayReward("Leona"), Yield(kSilver));
    EXPECT_EQ(DayReward("Robert"), Yield(kDiamond));

    AskAs("Leona", c2s_mining::kApply, kDiamond);
    AskAs("Robert", c2s_mining::kApply, kSilver);
    // The seven days lead from one Sunday past the next war, so the applications alone decide it
    // and the two mines change hands.
    StayAway(7);  // nobody has defended them
    EXPECT_EQ(DayReward("Leona"), Yield(kDiamond));
    EXPECT_EQ(DayReward("Robert"), Yield(kSilver));

    AskAs("Robert", c2s_mining::kSetDefence, kSilver, kTeam);
    AskAs("Robert", c2s_mining::kApply, kDiamond);
    StayAway(7);  // his defence holds, but a family has only one mine
    // Robert wins the diamond mine from Leona, who had set no defence, and gives up the silver one
    // for it. This leaves her without a mine.
    EXPECT_EQ(DayReward("Robert"), Yield(kDiamond));
    EXPECT_EQ(DayReward("Leona"), 0);

    AskAs("Leona", c2s_mining::kApply, kDiamond);
    StayAway(6);                          // the war is on, and she has won at once
    AskAs("Robert", c2s_family::kLeave);  // this ends his family, but not her victory
    StayAway(1);
    EXPECT_EQ(DayReward("Leona"), Yield(kDiamond));

    // Robert's own family is gone, so he can join Leona's and provide the defence of her mine as a
    // member.
    AskAs("Robert", c2s_family::kJoin, Find("Leona").user->family.id);
    AskAs("Leona", c2s_family::kDealApplication, Find("Robert").roleId, true);
    AskAs("Robert", c2s_mining::kSetDefence, kDiamond, kTeam);
    StayAway(6);
    AskAs("Robert", c2s_family::kLeave);  // the mine's only guard
    StayAway(1);
    EXPECT_EQ(DayReward("Leona"), 0);
}

// The parameter lists the leaders who leave their families during the war, in that order. Each is
// the only member, so leaving ends the family.
class EndedFamiliesTest : public FamilyMinesServerTest, public testing::WithParamInterface<std::vector<const char*>> {};

// Robert holds the mine and Leona has just won it. The cases are the winner ending first, the
// holder ending first, and the winner ending alone.
INSTANTIATE_TEST_SUITE_P(Leaders, EndedFamiliesTest,
                         testing::Values(std::vector{"Leona", "Robert"}, std::vector{"Robert", "Leona"},
                                         std::vector{"Leona"}));

TEST_P(EndedFamiliesTest, OthersCanWinTheirMine) {
    ASSERT_TRUE(servers.AddAccount("cecily", kPassword) && servers.AddRole("cecily", kVeteransServer, "Cecily"));
    // Return covers only Leona and Robert, so Cecily has to enter again by hand after each
    // absence.
    Visit cecily = Enter("cecily", kVeteransServer);
    AskAs("Cecily", c2s_family::kCreate, +"Martens", +"emblem_3.png");
    AskAs("Robert", c2s_mining::kApply, kDiamond);
    StayAway(5);
    BeatGuards("Robert", kDiamond);
    StayAway(1);

    cecily = Enter("cecily", kVeteransServer);
    AskAs("Leona", c2s_mining::kApply, kDiamond);
    AskAs("Cecily", c2s_mining::kApply, kDiamond);
    StayAway(6);  // nobody defends it, so Leona has won
    for (const char* name : GetParam()) {
        AskAs(name, c2s_family::kLeave);
        // The second and the tick let the servers deal with one ended family before the next
        // leader leaves.
        clock.Pass(1000);
        Tick();
    }
    cecily = Enter("cecily", kVeteransServer);
    // It is still the day of the war, so Cecily can fight for the mine that Leona's ended family
    // had won.
    BeatGuards("Cecily", kDiamond);
    StayAway(1);
    cecily = Enter("cecily", kVeteransServer);
    EXPECT_EQ(DayReward("Cecily"), Yield(kDiamond));
}

}  // namespace
}  // namespace localserver
