// The ladder, against the local servers.

#include "client/systems/pve_orvik_client.h"

#include "client/scene/battle/map_client.h"
#include "client/systems/mail_client.h"
#include "client/systems/orvik_client.h"
#include "common/data/orvik_tables.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/pve_orvik/fight_room.h"
#include "localserver/areas.h"
#include "tests/client/online_test.h"

namespace {

// The numbers are indices into the player's heroes, counted from 0, so the last valid one is
// GetHeroCount() - 1.
constexpr SFightTeam kBest{{0, 1, 2, 3, 4}, {}};

// Logs in on the veterans' server and opens the hall, after which the player's rank and opponents
// can be read. Rank() follows the ranking without a check, so Enter() has to succeed first. Own()
// looks the user up anew at each call, so nothing is kept over a new login.
class PveOrvikOnlineTest : public OnlineTest {
protected:
    bool Enter() { return EnterAs(kAccount); }
    bool EnterAs(const std::string& account) {
        if (!ChooseServer(localserver::kVeteransServer)) return false;
        const SAreaInfo& server = ServerAreas().chosen;
        return StartStage().DoConnect(server.host, server.port, server.serverId, account, kPassword) && AwaitGame() &&
               EnterHall();
    }
    bool EnterHall() {
        PveOrvikSystem()->Send_EnterHall();
        return Settle();
    }
    // Challenges the opponent at index 2. A refusal shows itself by the missing map, so false
    // means either that the servers did not settle or that no fight began.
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
    // A smaller rank is the better one. The rival has to stand higher, or winning would bring no
    // new place.
    ASSERT_TRUE(rivalsRank < rank && Fight(kBest));
    ASSERT_TRUE(AwaitOverTime(95, [] { return Own().fightRoom->GetResult() != PveOrvikFightRoom::kOpen; }));
    ASSERT_TRUE(Settle());
    EXPECT_EQ(Own().fightRoom->GetResult(), PveOrvikFightRoom::kAttackerWon);
    EXPECT_TRUE(Rank() == rivalsRank && Own().bestRank == rivalsRank);
    const SPveOrvikNewBest best = PveOrvikSystem()->TakeNewBest();
    EXPECT_TRUE(best.oldRank == rank && best.newRank == rivalsRank && best.diamonds > 0);
    EXPECT_EQ(GetUser()->data.diamonds, diamonds + best.diamonds);
    // Taking the new best also clears it, so that it is announced once; an old rank of 0 means
    // there is nothing to tell.
    EXPECT_EQ(PveOrvikSystem()->TakeNewBest().oldRank, 0);
    // The second message arrives when the fight has already been left and must do no harm.
    for (int i = 0; i < 2; ++i) PveOrvikSystem()->Send_LeaveFight();
    ASSERT_TRUE(Settle());
    EXPECT_FALSE(MapSystem()->GetCurMap());

    ExitApp();
    // After the restart the place and the number of fights can come only from what the servers
    // have stored.
    ASSERT_TRUE(RestartServers() && Enter());
    EXPECT_TRUE(Rank() == rivalsRank && Own().fights == 1);
}

TEST_F(PveOrvikOnlineTest, AnAbsentPlayerIsFoughtAndReadsOfItLater) {
    constexpr char kRival[] = "challenger";
    ASSERT_TRUE(servers.AddAccount(kRival, kPassword) &&
                servers.AddRole(kRival, localserver::kVeteransServer, "Berta") && Enter());
    const int rank = Rank();
    const int weakest = GetUser()->GetHeroes().GetHeroCount() - 1;
    // A single weak hero defends, so that the challenger with five heroes wins. The other places
    // hold kNoHero, which the challenger sees as npcId 0.
    PveOrvikSystem()->Send_Defance({{weakest, kNoHero, kNoHero, kNoHero, kNoHero}, {}});
    ASSERT_TRUE(Settle());
    ExitApp();

    ASSERT_TRUE(EnterAs(kRival));
    // Fight() takes the opponent at index 2, so the search goes on until the absent player stands
    // there, at most 50 times.
    for (int search = 0; search < 50 && Own().opponents[2]->name != kRole; ++search) {
        PveOrvikSystem()->Send_Search();
        Settle();
    }
    EXPECT_EQ(Own().opponents[2]->rank, rank);
    EXPECT_EQ(Own().opponents[2]->team[1].npcId, 0);
    ASSERT_TRUE(Fight(kBest));
    ASSERT_TRUE(AwaitOverTime(95, [] { return Own().fightRoom->GetResult() != PveOrvikFightRoom::kOpen; }));
    ASSERT_TRUE(Settle());
    EXPECT_EQ(Rank(), rank);
    ExitApp();

    ASSERT_TRUE(Enter());
    // The loser is one place lower: rank + 1, reported below as a change of -1. The best rank does
    // not get worse with it.
    EXPECT_EQ(Rank(), rank + 1);
    EXPECT_EQ(Own().bestRank, rank);
    PveOrvikSystem()->Send_GetFightList();
    ASSERT_TRUE(Settle() && Own().ranking->fights.size() == 1);
    const PveOrvikFightInfo& report = Own().ranking->fights[0];
    EXPECT_TRUE(report.opponent == "Berta" && report.side == PveOrvikFightInfo::kDefended && !report.isWon);
    EXPECT_EQ(report.rankChange, -1);
}

TEST_F(PveOrvikOnlineTest, OnlyAFairChallengeIsTaken) {
    ASSERT_TRUE(Enter());
    // An index beyond the heroes, one hero in all five places, and a team that nobody has filled
    // in.
    const SFightTeam kUnfair[] = {{{127, kNoHero, kNoHero, kNoHero, kNoHero}, {}}, {{0, 0, 0, 0, 0}, {}}, {}};
    for (const SFightTeam& team : kUnfair) EXPECT_FALSE(Fight(team));
    // Makes the client's list differ from the servers', as if the opponent had moved since it was
    // fetched. The challenge is refused without counting as a fight, and the list is renewed, so
    // that the same call succeeds below.
    --Own().opponents[2]->rank;
    EXPECT_FALSE(Fight(kBest));
    EXPECT_TRUE(BoxText() == LanStringFind("PVEOE_TOP_CHANGE") && Own().fights == 0);
    ASSERT_TRUE(Fight(kBest));  // one of the new opponents
    EXPECT_EQ(Own().fights, 1);
}

TEST_F(PveOrvikOnlineTest, WhoLosesHisLinkLosesTheFightAndNoHero) {
    ASSERT_TRUE(Enter());
    const int rank = Rank();
    const int heroes = GetUser()->GetHeroes().GetHeroCount();
    // The order matters: the link breaks during the fight, and the hall is entered again to fetch
    // the standing that is compared below.
    ASSERT_TRUE(Fight(kBest) && DropConnection() && AwaitReconnect() && EnterHall());
    EXPECT_FALSE(MapSystem()->GetCurMap());
    EXPECT_TRUE(Rank() == rank && GetUser()->GetHeroes().GetHeroCount() == heroes);
    PveOrvikSystem()->Send_GetFightList();
    ASSERT_TRUE(Settle());
    ASSERT_EQ(Own().ranking->fights.size(), 1u);
    EXPECT_FALSE(Own().ranking->fights[0].isWon);
}

// At nine in the evening. What the servers have missed while they were off is paid once.
TEST_F(PveOrvikOnlineTest, EachPlaceIsPaidOnceAnEvening) {
    constexpr uint64_t kHour = 3600'000;
    // The pointers lead into the mailbox and may dangle once letters arrive, so the list is made
    // anew for each check.
    const auto letters = [] {
        std::vector<const SMail*> found;
        for (const SMail& mail : SysMail_Clt()->GetMails().mails) {
            if (mail.title == "TOLD_MAIL_LADDER") found.push_back(&mail);
        }
        return found;
    };
    ASSERT_TRUE(Enter());
    // The clock starts at noon, so this leads to 20:59. Ten seconds later nothing is paid yet;
    // after another sixty it is past nine.
    clock.Pass(9 * kHour - 60'000);
    Wait(10);
    EXPECT_TRUE(letters().empty());
    Wait(60);
    ASSERT_EQ(letters().size(), 1u);
    const SMailA& pay = letters()[0]->accessory;
    const SOrvikRewardInfo& row = *ResFindPveOrvikRewardInfo(Rank());
    EXPECT_EQ(pay.amounts[kMailPvePatches], static_cast<uint32_t>(row.orvikPoints));
    EXPECT_EQ(pay.amounts[kMailDiamonds], static_cast<uint32_t>(row.diamonds));
    EXPECT_EQ(pay.items.size(), row.itemIds.size());
    // About eight in the evening of the next day, an hour before the next payment.
    clock.Pass(23 * kHour);
    Wait(10);
    EXPECT_EQ(letters().size(), 1u);

    ExitApp();
    servers.Stop();
    // Nine o'clock passes three times while the servers are off, yet one letter is added: two in
    // all, not four.
    clock.Pass(3 * 24 * kHour);
    ASSERT_TRUE(RestartServers() && Enter());
    EXPECT_EQ(letters().size(), 2u);
}

TEST_F(PveOrvikOnlineTest, WhoHasLostMayGoStraightToHisHeroes) {
    ASSERT_TRUE(Enter());
    const int weakest = GetUser()->GetHeroes().GetHeroCount() - 1;
    // One weak hero alone is meant to lose, since the way to the heroes is offered after a defeat.
    PveOrvikSystem()->Send_Fight(0, {{weakest, kNoHero, kNoHero, kNoHero, kNoHero}, {}});
    ASSERT_TRUE(Settle() && MapSystem()->GetCurMap());
    ASSERT_TRUE(AwaitOverTime(95, [] { return Shows("END_TO_LEVEL"); }));
    ASSERT_TRUE(TapText("END_TO_LEVEL"));
    ASSERT_TRUE(AwaitOverTime(3, [] { return FindWindow(kFuncHeroes) != nullptr; }) && Settle());
    EXPECT_FALSE(FindWindow(kFuncPveOrvik));  // it would cover them

    FindWindow(kFuncHeroes)->CloseUI();
    // The arena needs a chosen hero before the player can wait there.
    GetUser()->orvik.heroSlot = 0;
    OrvikSystem()->Send_EnterWait(kOrvikOne);
    ASSERT_TRUE(Settle());
    OrvikSystem()->Send_StartFight(true);
    ASSERT_TRUE(AwaitOverTime(10, [] { return MapSystem()->GetCurMap() != nullptr; }));
    ASSERT_TRUE(AwaitOverTime(95, [] { return Shows("END_TO_ADVANCE"); }));
    ASSERT_TRUE(TapText("END_TO_ADVANCE"));
    ASSERT_TRUE(AwaitOverTime(3, [] { return FindWindow(kFuncHeroes) != nullptr; }) && Settle());
    EXPECT_FALSE(FindWindow(kFuncOrvik));
}

TEST_F(PveOrvikOnlineTest, NobodyPaysForARestThatEndsUnderTheFinger) {
    ASSERT_TRUE(Enter() && OpenWindow(kFuncPveOrvik) && Settle());
    // The rest is to end one second from now. The field is changed directly, so the broadcast has
    // to tell the window of it.
    Own().coolDownEnd = GetServerTime() + 1;
    Broadcast(CEV_PVE_ORVIK, int{kPveOrvikCoolDown});
    Frame();
    const engine::Node& button = *FindWindow(kFuncPveOrvik)->Find(51);
    const engine::Vec2 finger = button.ToWorld(button.Middle());
    host.Press(finger);
    // The rest ends between press and lift. The button was pressed while it offered to end the
    // rest for a price, so lifting must bring a message and not a purchase.
    clock.Pass(1000);
    host.Lift(finger);
    EXPECT_TRUE(Shows("MSG_OFFER_CHANGED"));
}

// The player waits for another fight: in the arena, where it could begin at any moment.
TEST_F(PveOrvikOnlineTest, NobodyGoesIntoTwoFights) {
    ASSERT_TRUE(Enter());
    GetUser()->orvik.heroSlot = 0;
    // Waiting is enough to block the ladder: Send_StartFight() has not been called.
    OrvikSystem()->Send_EnterWait(kOrvikOne);
    ASSERT_TRUE(Settle());
    EXPECT_FALSE(Fight(kBest));
    EXPECT_EQ(BoxText(), LanStringFind("PVEOE_SELF_INFIGHT"));
}

}  // namespace
