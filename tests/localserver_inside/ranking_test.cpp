#include "localserver/game/ranking.h"

#include "common/model/user/user.h"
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

    EXPECT_TRUE(rank(kTowerRanking).empty());
    player.user->tower.bestFloor = 3;
    visit.peer->SayBytes(Command(kPay, 1));  // whatever comes is followed by a commit
    visit.peer->Next();
    ASSERT_EQ(rank(kTowerRanking).size(), 1u);
    EXPECT_EQ(rank(kTowerRanking).front().value, 3);
}

}  // namespace
}  // namespace localserver
