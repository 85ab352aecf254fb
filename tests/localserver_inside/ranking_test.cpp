#include "localserver/game/ranking.h"

#include "tests/localserver_inside/probe.h"

namespace localserver {
namespace {

using RankingTest = ProbeTest;

TEST_F(RankingTest, HoldsThoseOfTheAreaWhoHaveSomethingToBeRankedBy) {
    ASSERT_TRUE(servers.AddRole("annika", kVeteransServer, "Elsewhere"));
    const Visit visit = Enter();
    Player& player = Probe::Annika();
    const auto rank = [&player](ERanking ranking) {
        return player.realm.features.Get<Rankings>().Rank(player.area, ranking);
    };
    const std::vector<Ranked> levels = rank(kLevelRanking);
    ASSERT_EQ(levels.size(), player.realm.standIns.All().size() + 1);
    EXPECT_EQ(levels.back().role.name, "Annika");
    EXPECT_TRUE(std::is_sorted(levels.begin(), levels.end(),
                               [](const Ranked& a, const Ranked& b) { return a.value > b.value; }));

    const size_t others = rank(kTowerRanking).size();  // those of a level that opens the tower
    EXPECT_GT(others, levels.size() / 2);
    EXPECT_LT(others, levels.size() - 1);
    player.user->tower.bestFloor = 3;
    visit.peer->SayBytes(Command(kPay, 1));  // whatever comes is followed by a commit
    visit.peer->Next();
    const std::vector<Ranked> climbers = rank(kTowerRanking);
    ASSERT_EQ(climbers.size(), others + 1);
    EXPECT_TRUE(std::any_of(climbers.begin(), climbers.end(),
                            [](const Ranked& climber) { return climber.role.name == "Annika" && climber.value == 3; }));
}

}  // namespace
}  // namespace localserver
