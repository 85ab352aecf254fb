#include "client/systems/camp_war_client.h"

#include "common/model/user/whole_form.h"
#include "tests/client/online_test.h"

namespace {

constexpr int kVeteransHall = 11;
constexpr int kVillage = 4;     // of camp 1
constexpr int kAlderFord = 10;  // nobody's, beside it

struct Errors : qo_lib::QoObject {
    Errors() { Listen(CEV_CAMP_WAR_ERROR, this, &Errors::Note); }
    void Note(int error) { last = error; }
    int last = 0;
};

// The whole way from a request to what the client knows afterwards.
class CampWarClientTest : public OnlineTest {
protected:
    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(OnlineTest::SetUp());
        ASSERT_TRUE(ChooseServer(kVeteransHall) && BeginLogin() && AwaitGame());
        CampWarSystem()->Send_OpenPanel();
        CampWarSystem()->Send_JoinCamp(1);
        Settle();
    }
    void Send(int cityId, const LineUp& heroes) {
        CampWarSystem()->Send_OpenCity(cityId);
        Settle();
        CampWarSystem()->Send_SendHero(heroes);
        Settle();
    }
    static const CampWarCityData& City(int id) { return *CampWarSystem()->GetCityData(id); }
};

TEST_F(CampWarClientTest, FollowsATeamFromItsCapitalToTheConquestAndOverAReconnect) {
    EXPECT_EQ(GetUser()->campWar.camp, 1);
    EXPECT_EQ(CampWarSystem()->GetCapital(), 1);
    EXPECT_FALSE(CampWarSystem()->GetTop(1).empty());
    EXPECT_EQ(City(kVillage).camp, 1);

    Send(kAlderFord, {0, 1, 2, 3, 4});
    EXPECT_EQ(CampWarSystem()->GetOwnTeams(), 1);
    EXPECT_EQ(CampWarSystem()->GetRecord().teams.size(), 1u);
    Wait(5);
    EXPECT_EQ(City(kAlderFord).state, kCityFight);
    CampWarSystem()->Send_WatchCity();
    Settle();
    EXPECT_EQ(CampWarSystem()->GetWatchedFight().attackers.teams.size(), 1u);
    ASSERT_TRUE(DropConnection());
    ASSERT_TRUE(AwaitReconnect());
    Wait(20);
    EXPECT_EQ(City(kAlderFord).camp, 1);
    EXPECT_EQ(City(kAlderFord).defenders.teamCount, 1);
    EXPECT_EQ(CampWarSystem()->GetRecord().fightCount, 2);
    EXPECT_GT(GetUser()->campWar.feats, 0);
    EXPECT_EQ(WholeForm(*GetUser()), servers.WholeUser(kRole));

    CampWarSystem()->Send_CallBackHero(kAlderFord);
    Settle();
    EXPECT_TRUE(CampWarSystem()->GetRecord().teams.empty());
    EXPECT_EQ(CampWarSystem()->GetOwnTeams(), 0);
}

TEST_F(CampWarClientTest, ARefusalEndsTheWaitOfWhateverWasAsked) {
    Errors errors;
    CampWarSystem()->Send_GetReward();  // he has earned nothing yet
    EXPECT_TRUE(Await([&errors] { return errors.last == kCampWarWrongTime && !IsMasked(); }));
    Send(kVillage, {0, 1, 2, 3, 4});
    Send(kVillage, {4, 5, kNoHero, kNoHero, kNoHero});
    EXPECT_EQ(errors.last, kCampWarHeroBusy);
    EXPECT_FALSE(IsMasked());
}

}  // namespace
