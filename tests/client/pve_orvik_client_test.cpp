// The ladder, against the local servers.

#include "client/systems/pve_orvik_client.h"

#include "client/systems/map_client.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/pve_orvik/fight_room.h"
#include "localserver/areas.h"
#include "tests/client/online_test.h"

namespace {

constexpr SFightTeam kBest{{0, 1, 2, 3, 4}, {}};

class PveOrvikOnlineTest : public OnlineTest {
protected:
    bool Enter() { return ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame() && EnterHall(); }
    bool EnterHall() {
        PveOrvikSystem()->Send_EnterHall();
        return Settle();
    }
    bool Fight(const SFightTeam& team) {
        PveOrvikSystem()->Send_Fight(2, team);
        return Settle() && MapSystem()->GetCurMap();
    }
    static SUserValues::PveOrvik& Own() { return GetUser()->pveOrvik; }
    static int Rank() { return Own().ranking->rank; }
};

TEST_F(PveOrvikOnlineTest, AWonFightTakesTheRivalsPlaceAndPaysOnce) {
    ASSERT_TRUE(Enter());
    const int rank = Rank();
    const int rivalsRank = Own().opponents[2]->rank;
    const int diamonds = GetUser()->data.diamonds;
    ASSERT_TRUE(rivalsRank < rank && Fight(kBest));
    ASSERT_TRUE(AwaitOverTime(95, [] { return Own().fightRoom->GetResult() != PveOrvikFightRoom::kOpen; }));
    ASSERT_TRUE(Settle());
    EXPECT_EQ(Own().fightRoom->GetResult(), PveOrvikFightRoom::kAttackerWon);
    EXPECT_TRUE(Rank() == rivalsRank && Own().bestRank == rivalsRank);
    const SPveOrvikNewBest best = PveOrvikSystem()->TakeNewBest();
    EXPECT_TRUE(best.oldRank == rank && best.newRank == rivalsRank && best.diamonds > 0);
    EXPECT_EQ(GetUser()->data.diamonds, diamonds + best.diamonds);
    EXPECT_EQ(PveOrvikSystem()->TakeNewBest().oldRank, 0);
    for (int i = 0; i < 2; ++i) PveOrvikSystem()->Send_LeaveFight();
    ASSERT_TRUE(Settle());
    EXPECT_FALSE(MapSystem()->GetCurMap());

    ExitApp();
    ASSERT_TRUE(RestartServers() && Enter());
    EXPECT_TRUE(Rank() == rivalsRank && Own().fights == 1);
}

TEST_F(PveOrvikOnlineTest, OnlyAFairChallengeIsTaken) {
    ASSERT_TRUE(Enter());
    const SFightTeam kUnfair[] = {{{127, kNoHero, kNoHero, kNoHero, kNoHero}, {}}, {{0, 0, 0, 0, 0}, {}}, {}};
    for (const SFightTeam& team : kUnfair) EXPECT_FALSE(Fight(team));
    --Own().opponents[2]->rank;
    EXPECT_FALSE(Fight(kBest));
    EXPECT_TRUE(BoxText() == LanStringFind("PVEOE_TOP_CHANGE") && Own().fights == 0);
    ASSERT_TRUE(Fight(kBest));  // one of those whom he has been told instead
    EXPECT_EQ(Own().fights, 1);
}

TEST_F(PveOrvikOnlineTest, WhoLosesHisLinkLosesTheFightAndNoHero) {
    ASSERT_TRUE(Enter());
    const int rank = Rank();
    const int heroes = GetUser()->GetHeroes().GetHeroCount();
    ASSERT_TRUE(Fight(kBest) && DropConnection() && AwaitReconnect() && EnterHall());
    EXPECT_FALSE(MapSystem()->GetCurMap());
    EXPECT_TRUE(Rank() == rank && GetUser()->GetHeroes().GetHeroCount() == heroes);
    PveOrvikSystem()->Send_GetFightList();
    ASSERT_TRUE(Settle());
    ASSERT_EQ(Own().ranking->fights.size(), 1u);
    EXPECT_FALSE(Own().ranking->fights[0].isWon);
}

}  // namespace
