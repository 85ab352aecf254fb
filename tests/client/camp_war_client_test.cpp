/*
 * Plays the camp war through the client's own requests and compares what the client knows
 * afterwards with what the servers hold. SetUp logs in on the veterans' server, opens the panel
 * and joins camp 1, so a test begins with a loaded map. A request is followed by Settle, which
 * lets the answers arrive, while Wait lets the time of marches and fights pass. The open city is
 * state that requests share: sending a team names no city, so the city has to be opened first. A
 * second player, driven message by message, fights against the first.
 */
#include "client/systems/camp_war_client.h"

#include "common/model/user/whole_form.h"
#include "localserver/areas.h"
#include "tests/client/online_test.h"
#include "tests/client/other_player.h"

namespace {

constexpr int kVillage = 4;     // of camp 1
constexpr int kAlderFord = 10;  // it has no owner, and lies between the capital and a village of camp 2
constexpr LineUp kTeam = {0, 1, 2, 3, 4};

// Keeps the latest refusal only. It has to exist before the request is sent, or the event finds no
// listener.
struct Errors : qo_lib::QoObject {
    Errors() { Listen(CEV_CAMP_WAR_ERROR, this, &Errors::Note); }
    void Note(int error) { last = error; }
    int last = 0;
};

// The whole way from a request to what the client knows afterwards.
class CampWarClientTest : public OnlineTest {
protected:
    void SetUp() override {
        // A fatal failure in the base ends just that function. Without this check the login would
        // go on with servers that may not have started.
        ASSERT_NO_FATAL_FAILURE(OnlineTest::SetUp());
        ASSERT_TRUE(ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame());
        CampWarSystem()->Send_OpenPanel();
        Settle();
        // Opening the panel must bring the best players of each camp, even before the player has
        // joined one.
        for (uint8_t camp = 1; camp <= kCamps; ++camp) EXPECT_FALSE(CampWarSystem()->GetTop(camp).empty());
        CampWarSystem()->Send_JoinCamp(1);
        Settle();
    }
    // The team goes to the city that is open, so the first answer has to be in before the heroes
    // are sent.
    void Send(int cityId, const LineUp& heroes) {
        CampWarSystem()->Send_OpenCity(cityId);
        Settle();
        CampWarSystem()->Send_SendHero(heroes);
        Settle();
    }
    // The city must exist, since the pointer is not checked. Each call looks it up again and so
    // shows the latest state.
    static const CampWarCityData& City(int id) { return *CampWarSystem()->GetCityData(id); }
};

TEST_F(CampWarClientTest, FollowsATeamFromItsCapitalToTheConquestAndOverAReconnect) {
    EXPECT_EQ(GetUser()->campWar.camp, 1);
    EXPECT_EQ(CampWarSystem()->GetCapital(), 1);
    EXPECT_FALSE(CampWarSystem()->GetTop(1).empty());
    EXPECT_EQ(City(kVillage).camp, 1);
    // Other members contribute to the camp as well, so the total before the fight is kept and the
    // increase compared later.
    const uint32_t contributions = CampWarSystem()->GetCamp().contributionToday;

    Send(kAlderFord, kTeam);
    EXPECT_EQ(CampWarSystem()->GetOwnTeams(), 1);
    EXPECT_EQ(CampWarSystem()->GetRecord().teams.size(), 1u);
    Wait(5);
    EXPECT_EQ(City(kAlderFord).state, kCityFight);
    CampWarSystem()->Send_WatchCity();
    Settle();
    EXPECT_EQ(CampWarSystem()->GetWatchedFight().attackers.teams.size(), 1u);
    // The connection breaks in the middle of the fight, which goes on at the server. The client
    // learns the outcome after the reconnect.
    ASSERT_TRUE(DropConnection());
    ASSERT_TRUE(AwaitReconnect());
    CampWarSystem()->Send_OpenPanel();  // as the map does then, and the city's panel
    CampWarSystem()->Send_OpenCity(kAlderFord);
    Wait(20);
    EXPECT_EQ(City(kAlderFord).camp, 1);
    EXPECT_EQ(City(kAlderFord).defenders.teamCount, 1);
    EXPECT_EQ(CampWarSystem()->GetRecord().fightCount, 2);
    // The camp's total may grow by exactly the player's own share. A message lost or counted twice
    // around the reconnect would show here.
    EXPECT_EQ(CampWarSystem()->GetCamp().contributionToday,
              contributions + CampWarSystem()->GetRecord().contributionToday);
    EXPECT_GT(GetUser()->campWar.feats, 0);
    const auto& best = CampWarSystem()->GetTop(1);
    const auto self = std::find_if(best.begin(), best.end(), [](const auto& row) { return row.name == kRole; });
    ASSERT_NE(self, best.end());
    EXPECT_EQ(self->feats, static_cast<uint32_t>(GetUser()->campWar.feats));
    // Client and server must agree on the whole user, not just on the values checked above.
    EXPECT_EQ(WholeForm(*GetUser()), servers.WholeUser(kRole));

    CampWarSystem()->Send_CallBackHero(kAlderFord);
    Settle();
    EXPECT_TRUE(CampWarSystem()->GetRecord().teams.empty());
    EXPECT_EQ(CampWarSystem()->GetOwnTeams(), 0);
}

TEST_F(CampWarClientTest, ThePlayerNeedNotWaitWhenTheOpenCityChanges) {
    CampWarSystem()->Send_OpenCity(kVillage);
    Settle();
    // Takes away the request that was just made, so that the count at the end holds the client's
    // own repetition alone.
    TakeSent(c2s_camp_war::kOpenCity);
    // The message has no id in front, because ProcessCmd gets the command separately.
    std::string change = Bytes(SCampWarCityState{kVillage, City(kVillage)});
    qo_lib::QoPacket in;
    in.BeginRead(change.data(), static_cast<int>(change.size()));
    ASSERT_TRUE(CampWarSystem()->ProcessCmd(s2c_camp_war::kCityChanged, in));
    // The client asks for the open city again, but quietly: no reply is awaited, so the screen is
    // not masked.
    EXPECT_TRUE(App()->Link().AwaitedReplies().IsEmpty());
    EXPECT_EQ(TakeSent(c2s_camp_war::kOpenCity), 1);
}

TEST_F(CampWarClientTest, ARefusalEndsTheWaitOfWhateverWasAsked) {
    Errors errors;
    CampWarSystem()->Send_GetReward();  // the player hasn't earned anything yet
    EXPECT_TRUE(Await([&errors] { return errors.last == kCampWarWrongTime && !IsMasked(); }));
    Send(kVillage, kTeam);
    // Hero 4 is already on the way with the first team and hero 5 is free, so the refusal is due
    // to hero 4.
    Send(kVillage, {4, 5, kNoHero, kNoHero, kNoHero});
    EXPECT_EQ(errors.last, kCampWarHeroBusy);
    EXPECT_FALSE(IsMasked());
}

TEST_F(CampWarClientTest, AtMidnightTheDaysIncomeBeginsAnewOnTheOpenMap) {
    using std::chrono::hours;
    // The client leaves before the jump, which no connection has to survive then.
    ExitApp();
    // Moves to 20 seconds before the twelfth hour of the test clock. If 5000 ms have passed, that
    // is 43,200,000 - 5,000 - 20,000 = 43,175,000 ms. The 30 seconds further down cross midnight.
    clock.Pass(std::chrono::milliseconds(hours(12)).count() - static_cast<int64_t>(TestClock::Passed()) - 20000);
    ASSERT_TRUE(ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame());
    CampWarSystem()->Send_OpenPanel();
    Settle();
    const uint32_t earned = CampWarSystem()->GetTodaysIncome().gold;
    EXPECT_GT(earned, 10'000u);
    Wait(30);
    // Not an exact match, because the old day may have brought more after the value was read.
    EXPECT_GE(CampWarSystem()->GetCamp().yesterday.gold, earned);
    EXPECT_LT(CampWarSystem()->GetTodaysIncome().gold, 100u);
}

// Beatrix, of camp 2, and the last message about her heroes.
class Rival : public OtherPlayer {
public:
    explicit Rival(localserver::LocalServers& servers)
        : OtherPlayer(servers, "Beatrix", localserver::kVeteransServer) {}

    void Attack(int cityId) {
        SCampWarTeam team;
        team.cityId = cityId;
        team.side = SCampWarTeam::kToAttack;
        team.heroes = kTeam;
        // Earlier messages are dropped, so that the next kTeamSent is the answer to this attack.
        Forget();
        Say(c2s_camp_war::kOpenCity, int32_t{cityId});
        Say(c2s_camp_war::kSendTeam, team);
    }
    // Reads the waiting messages in turn and returns the last, clearing the data before each so
    // that no team of an older one remains. Without any message the result is empty.
    CampWarUserData Heroes() {
        CampWarUserData told;
        while (Has(s2c_camp_war::kOwnHeroes)) {
            told = {};
            EXPECT_TRUE(Reads(Take(s2c_camp_war::kOwnHeroes),
                              [&](qo_lib::QoPacket& in) { return told.Serialize(in, 5) && told.SerializeHero(in); }));
        }
        return told;
    }
};

TEST_F(CampWarClientTest, TwoPlayersFightForACityAndEachIsToldHowItGoes) {
    // Take returns a message's raw content, so the expected code is turned into the same four
    // bytes.
    const auto answer = [](int error) { return Bytes(int32_t{error}); };
    Rival bea(servers);
    ASSERT_TRUE(Await([&] { return bea.IsPlaying(); }));
    bea.Say(c2s_camp_war::kOpen);
    bea.Say(c2s_camp_war::kJoin, uint8_t{2});
    ASSERT_TRUE(Await([&] { return bea.Has(s2c_camp_war::kJoined); }));

    // Both attack, and the second one returns home when the first has won.
    Send(kAlderFord, kTeam);
    bea.Attack(kAlderFord);
    Settle();
    EXPECT_EQ(City(kAlderFord).attackers.teamCount, 2);
    EXPECT_EQ(bea.Heroes().teams.size(), 1u);
    Wait(25);
    EXPECT_EQ(City(kAlderFord).camp, 1);
    EXPECT_EQ(City(kAlderFord).defenders.teamCount, 1);
    EXPECT_TRUE(bea.Has(s2c_camp_war::kCityChanged));
    const CampWarUserData home = bea.Heroes();
    EXPECT_TRUE(home.teams.empty());
    for (const auto& hero : home.heroes) EXPECT_EQ(hero->state, kCampHeroIdle);
    // A city that has just changed hands can't be attacked for a while. The same attack is
    // accepted after the 120 seconds below.
    bea.Attack(kAlderFord);  // it has just fallen
    Settle();
    EXPECT_EQ(bea.Take(s2c_camp_war::kTeamSent), answer(kCampWarCitySafe));

    // Her heroes are fresh, and the player's have fought twice.
    Wait(120);
    bea.Attack(kAlderFord);
    Settle();
    EXPECT_EQ(bea.Take(s2c_camp_war::kTeamSent), answer(kCampWarOk));
    EXPECT_EQ(City(kAlderFord).attackers.teamCount, 1);
    Wait(10);
    EXPECT_EQ(City(kAlderFord).camp, 2);
    EXPECT_TRUE(CampWarSystem()->GetRecord().teams.empty());
    EXPECT_EQ(CampWarSystem()->GetOwnTeams(), 0);
    std::vector<CampWarUserData::Hero> wounded;
    CampWarSystem()->GetRecord().GetNeedCureHero(wounded);
    // The defeated team is dissolved, and its five heroes all need a cure.
    EXPECT_EQ(wounded.size(), kTeam.size());
    CampWarSystem()->Send_OpenBigThing();
    Settle();
    // The latest event stands first, before the player's own conquest.
    EXPECT_EQ(CampWarSystem()->GetBigThings()[0].text, "Beatrix of Stagmoor has taken Alder Ford.");

    // The player can't recall her team. It leaves with her when she leaves her camp.
    const int serial = City(kAlderFord).defenders.teams.front()->serial;
    CampWarSystem()->Send_CallBackHero(kAlderFord, serial);
    Settle();
    EXPECT_EQ(City(kAlderFord).defenders.teamCount, 1);
    bea.Forget();
    bea.Say(c2s_camp_war::kLeaveCamp);
    Settle();
    EXPECT_TRUE(bea.Heroes().teams.empty());
    EXPECT_TRUE(bea.Has(s2c_camp_war::kCampLeft));
    // The city stays with camp 2 even though nobody defends it any more.
    EXPECT_EQ(City(kAlderFord).camp, 2);
    EXPECT_EQ(City(kAlderFord).defenders.teamCount, 0);
}

}  // namespace
