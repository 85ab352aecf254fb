/*
 * Plays a raid between two players on one server: Robert opens a mine, Annika searches, fights and
 * collects, and both sides' records are compared. The order matters, because a search finds a
 * target, a fight needs that target, and the booty has to be collected before the next search.
 * Fight() stands in for her client, which reports how a fight ended. The second test checks what
 * the server makes of reports that contradict the state it keeps.
 */
#include "common/protocol/mining.h"

#include "common/systems/hero/hero_system.h"
#include "common/systems/mining/mining_system.h"
#include "tests/common/full_account.h"
#include "tests/localserver_inside/probe.h"

namespace localserver {
namespace {

constexpr LineUp kTeam = {0, 1, 2, 3, 4};

// Annika plunders, and Robert digs.
class MiningServerTest : public ProbeTest {
protected:
    void SetUp() override {
        ProbeTest::SetUp();
        ASSERT_TRUE(servers.AddAccount("robert", kPassword) && servers.AddRole("robert", 1, "Robert"));
        m_annika = Enter();
        m_robert = Enter("robert");
        for (Player* player : {&Probe::Annika(), &Robert()}) {
            // The name is kept over FillAccount and put back, since Find looks the players up by
            // it. The five heroes are those that kTeam refers to by number.
            const std::string name = player->user->name;
            player->user->GetHeroes().ClearHero();
            FillAccount(*player->user, 5, 0);
            player->user->name = name;
        }
    }

    static Player& Robert() { return Find("Robert"); }
    static CUserMiningInfo& MiningOf(const Player& player) { return player.user->GetMining(); }

    // What Annika's client reports about a fight: either all guards have fallen, or nobody has lost anything.
    static void Fight(bool wins) {
        // The fight has to begin before its end can be reported. If this request is refused, the
        // report below changes nothing.
        Ask(c2s_mining::kEnterFight, kTeam);
        SPlunderFought fought;
        if (wins) fought.states.enemyStates.fill({0, 0, true});
        const std::string bytes = Written([&](QoPacket& out) { fought.Serialize(out); });
        QoPacket in(bytes.data(), static_cast<int>(bytes.size()));
        in.BeginRead();
        Player& annika = Probe::Annika();
        // True says that the message was served, not that the fight counted: it also holds for the
        // fight that never begins in the test below.
        EXPECT_TRUE(annika.realm.features.Serve(annika, kMiningSystemName, c2s_mining::kPlunderFought, in));
    }

private:
    Visit m_annika;
    Visit m_robert;
};

TEST_F(MiningServerTest, OnePlayerPlundersAnothersMine) {
    AskAs("Robert", c2s_mining::kOpenMine, U8{CGsMiningInfoOne::kGold}, U8{2}, kTeam);
    const CGsMiningInfoOne& mine = MiningOf(Robert()).mines[0];
    ASSERT_FALSE(mine.IsEmpty());
    clock.Pass(3600'000);

    CUserMiningInfo& annikas = MiningOf(Probe::Annika());
    annikas.plundersLeft = 2;
    Ask(c2s_mining::kSearch);
    EXPECT_EQ(annikas.plunder.mine.ownerId, Robert().roleId);
    const double yield = mine.reward;
    Fight(false);
    // A lost fight doesn't use up a raid; the won one after it takes the count from 2 to 1.
    EXPECT_EQ(annikas.plundersLeft, 2);
    Fight(true);
    const int booty = annikas.plunder.reward.amount;
    EXPECT_GT(booty, 100);
    EXPECT_EQ(annikas.plundersLeft, 1);

    AskAs("Robert", c2s_mining::kGetPlunderList);
    const CPlunderInfo& raid = MiningOf(Robert()).plunders[0];
    EXPECT_EQ(raid.plundererId, Probe::Annika().roleId);
    EXPECT_EQ(raid.fights.size(), 2u);
    EXPECT_TRUE(!raid.repelled && raid.lostReward == booty && mine.state == 1);
    // The mine reckons in fractions and the booty is a whole number, hence the tolerance of 1.
    EXPECT_NEAR(mine.reward, yield - booty, 1);

    Ask(c2s_mining::kSearch);  // not before she has taken it
    EXPECT_EQ(annikas.plunder.targetId, 0u);
    const int gold = Probe::Annika().user->data.money;
    // The second request finds nothing to collect, so the gold grows by the booty once.
    for (int i = 0; i < 2; ++i) Ask(c2s_mining::kCollectPlunder);
    EXPECT_EQ(Probe::Annika().user->data.money, gold + booty);
    Ask(c2s_mining::kSearch);  // and then it belongs to somebody else
    EXPECT_NE(annikas.plunder.mine.ownerId, Robert().roleId);

    // Right after the raid the search passes Robert's mine over; a second later it can be found
    // again.
    clock.Pass(1000);
    Ask(c2s_mining::kSearch);
    ASSERT_EQ(annikas.plunder.mine.ownerId, Robert().roleId);
    Fight(false);
    Ask(c2s_mining::kSearch);  // she gives up
    AskAs("Robert", c2s_mining::kGetPlunderList);
    // The newest raid stands first in the list. Given up after a lost fight, it counts as
    // repelled, and the mine goes on working.
    EXPECT_TRUE(MiningOf(Robert()).plunders[0].repelled);
    EXPECT_EQ(mine.state, 1);
}

TEST_F(MiningServerTest, NobodyRevivesAndNoFightEndsTwice) {
    CUserMiningInfo& mining = MiningOf(Probe::Annika());
    mining.plundersLeft = 1;
    Ask(c2s_mining::kSearch);
    ASSERT_NE(mining.plunder.targetId, 0u);
    mining.enemyStates[0] = mining.heroStates.states[0] = {0, 0, true};
    Fight(true);  // with a dead hero: it never begins
    EXPECT_FALSE(mining.CheckPlunderOver());
    mining.heroStates.states[0] = {};
    Fight(false);
    // The report says that nobody has lost anything, yet the guard who was dead before stays dead.
    // Just this fight is recorded, not the one that never began.
    EXPECT_TRUE(mining.enemyStates[0].dead);
    EXPECT_EQ(mining.plunder.fights.size(), 1u);
}

}  // namespace
}  // namespace localserver
