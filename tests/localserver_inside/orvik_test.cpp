// Two players meet in the arena. Whatever their clients claim, only the fight decides.

#include "common/protocol/orvik.h"
#include "common/protocol/lbs.h"

#include "common/battle/fighters.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/systems/family/family.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/orvik/fight_room.h"
#include "common/systems/orvik/orvik_system.h"
#include "common/systems/orvik/wait_room.h"
#include "tests/localserver_inside/probe.h"

namespace localserver {
namespace {

// Each player has a connection of his own, which a test cuts by resetting the peer of his Visit.
// The tests change and read the users' state directly, so an expectation sees what the server
// holds and not what a client was told.
class OrvikServerTest : public ProbeTest {
protected:
    void SetUp() override {
        ProbeTest::SetUp();
        ASSERT_TRUE(servers.AddRole("annika", kVeteransServer, "Leona"));
        ASSERT_TRUE(servers.AddAccount("robert", kPassword) && servers.AddRole("robert", kVeteransServer, "Robert"));
        m_leona = Enter("annika", kVeteransServer);
        m_robert = Enter("robert", kVeteransServer);
    }

    static CGameUser::Orvik& Of(const char* name) { return Find(name).user->orvik; }
    // Time goes by in steps of 50 ms with a tick after each, so that whatever runs on the tick
    // sees small steps and not one leap. A rest counts as a full step: Pass(120) makes three steps
    // and lasts 150 ms.
    void Pass(int milliseconds) {
        for (int passed = 0; passed < milliseconds; passed += 50) {
            clock.Pass(50);
            Tick();
        }
    }
    // Both ask for a room with one seat, so they become each other's opponents. A failed ASSERT
    // leaves only this helper, and the test that called it runs on.
    void Meet() {
        for (const char* name : {"Leona", "Robert"}) {
            AskAs(name, c2s_orvik::kEnterWait, SOrvikChoice{kOrvikOne, 0});
            AskAs(name, c2s_orvik::kStartFight, true);
        }
        // Two ticks are all the time that the pairing gets.
        Pass(100);
        ASSERT_TRUE(Of("Leona").fightRoom);
        ASSERT_EQ(Of("Leona").fightRoom, Of("Robert").fightRoom);
    }
    Visit m_leona;
    Visit m_robert;
};

TEST_F(OrvikServerTest, WhoLeavesEarlyHasLost) {
    CGameNpc& hero = *Find("Robert").user->GetHeroes().GetHero(0);
    // The attributes are brought up to date first, because the same value is compared again after
    // the fight.
    hero.data.Recompute();
    const int32_t health = hero.data.Value(kAttrMaxHp);
    Meet();
    // The very hero that Robert owns stands in the arena, not a copy. Therefore the end of the
    // fight must take him off the map and leave his master and his health as they were.
    EXPECT_EQ(hero.GetMap()->type, kMapOrvikArena);
    const int patches = Of("Leona").patches;
    Pass(2000);
    AskAs("Robert", c2s_orvik::kLeaveFight);
    EXPECT_EQ(Of("Leona").fightRoom->winner, kOwnSide);
    EXPECT_GT(Of("Leona").patches, patches);
    EXPECT_GT(Of("Leona").score, Of("Robert").score);
    EXPECT_FALSE(hero.GetMap());
    EXPECT_EQ(hero.master, Find("Robert").user);
    EXPECT_EQ(hero.data.Value(kAttrMaxHp), health);
    EXPECT_EQ(Of("Robert").state, kOrvikAway);

    // Leaving a finished fight, even twice, must not count the victory again.
    const uint32_t score = Of("Leona").score;
    AskAs("Leona", c2s_orvik::kLeaveFight);
    AskAs("Leona", c2s_orvik::kLeaveFight);
    Pass(100);
    EXPECT_EQ(Of("Leona").score, score);
    EXPECT_FALSE(Of("Leona").fightRoom);
}

TEST_F(OrvikServerTest, ALostConnectionEndsWaitingAndFighting) {
    // The first loss comes during the search for opponents. Robert must be away again before he
    // returns, since Meet sends him into a new room.
    AskAs("Robert", c2s_orvik::kEnterWait, SOrvikChoice{kOrvikThree, 0});
    AskAs("Robert", c2s_orvik::kStartFight, true);
    m_robert.peer.reset();
    Until([] { return Of("Robert").state == kOrvikAway; });
    m_robert = Enter("robert", kVeteransServer);
    Meet();
    m_robert.peer.reset();
    Until([] { return !Of("Robert").fightRoom; });
    EXPECT_EQ(Of("Leona").fightRoom->winner, kOwnSide);
}

// Each of these would be a wish of a changed client.
TEST_F(OrvikServerTest, NothingIsBelievedThatTheRulesForbid) {
    // Gives the seats of the room in which Leona is after the request, or 0 if she has none. A
    // refusal leaves an earlier room in place and would show its size, so the refused heroes come
    // first, while she has no room.
    const auto enter = [](EOrvikRoomKind kind, int32_t hero) {
        AskAs("Leona", c2s_orvik::kEnterWait, SOrvikChoice{kind, hero});
        return Of("Leona").waitRoom ? int{Of("Leona").waitRoom->seatCount} : 0;
    };
    EXPECT_EQ(enter(kOrvikFive, 127), 0);
    EXPECT_EQ(enter(kOrvikFive, CHeroContainer::kHelpHeroIndex), 0);
    // An unknown kind of room gets one seat instead of a refusal. The next request shows that a
    // new choice replaces the room she has.
    EXPECT_EQ(enter(EOrvikRoomKind{9}, 0), 1);
    EXPECT_EQ(enter(kOrvikThree, 0), 3);

    const uint32_t roomId = Of("Leona").waitRoom->id;
    // nobody has asked this player
    AskAs("Robert", c2s_orvik::kInviteAgree, SOrvikAgreement{roomId, false, {kOrvikThree, 0}});
    AskAs("Leona", c2s_orvik::kInvitePlayer, Find("Robert").roleId);  // no friend of hers
    AskAs("Robert", c2s_orvik::kInviteAgree, SOrvikAgreement{roomId, false, {kOrvikThree, 0}});
    EXPECT_FALSE(Of("Robert").waitRoom);
    // Once she has asked for the fight, the choice of her hero is fixed.
    AskAs("Leona", c2s_orvik::kStartFight, true);
    AskAs("Leona", c2s_orvik::kChangeHero, int32_t{1});
    EXPECT_EQ(Of("Leona").heroSlot, 0);
    AskAs("Leona", c2s_orvik::kLeaveWait);

    // Without free fights the room stays closed until she buys one. The second purchase fails on
    // an empty purse, so the count of bought fights stays at 1.
    Of("Leona").freeFights = 0;
    EXPECT_EQ(enter(kOrvikOne, 0), 0);
    const int diamonds = Find("Leona").user->data.diamonds;
    AskAs("Leona", c2s_orvik::kBuyNum);
    EXPECT_LT(Find("Leona").user->data.diamonds, diamonds);
    EXPECT_EQ(enter(kOrvikOne, 0), 1);
    Find("Leona").user->data.diamonds = 0;
    AskAs("Leona", c2s_orvik::kBuyNum);
    EXPECT_EQ(Of("Leona").boughtFights, 1);
}

TEST_F(OrvikServerTest, WhoIsOnHisWayToADuelEntersNoRoom) {
    const LineUp team = {0, kNoHero, kNoHero, kNoHero, kNoHero};
    AskAs("Leona", c2s_lbs::kFightAsk, SDuelCall{true, Find("Robert").roleId, kVeteransServer, team});
    // Without the key she would not be on her way, and the missing room below would prove nothing.
    ASSERT_TRUE(Find("Leona").switchKey);
    AskAs("Leona", c2s_orvik::kEnterWait, SOrvikChoice{kOrvikOne, 0});
    EXPECT_FALSE(Of("Leona").waitRoom);
}

TEST_F(OrvikServerTest, NobodyStrikesBeforeAllCanFight) {
    AskAs("Leona", c2s_orvik::kEnterWait, SOrvikChoice{kOrvikOne, 0});
    AskAs("Leona", c2s_orvik::kStartFight, true);
    const CGameNpc& hero = *Find("Leona").user->GetHeroes().GetHero(0);
    const auto isHurt = [&hero] { return hero.data.GetNowHpRate() < 1; };
    // The wait ends in the step that brings the fight, so the 900 ms below are counted from its
    // beginning to within 50 ms.
    for (int i = 0; !Of("Leona").fightRoom && i < 1200; ++i) Pass(50);  // a stand-in comes within a minute
    ASSERT_TRUE(Of("Leona").fightRoom);
    Pass(900);
    EXPECT_EQ(Of("Leona").fightRoom->GetState(), kOrvikPrepares);
    EXPECT_FALSE(isHurt());
    Pass(10'000);
    EXPECT_TRUE(isHurt());
}

TEST_F(OrvikServerTest, AFriendIsInvitedAgainAndKeepsHisOwnRoomUntilHeComes) {
    // A common family makes the two friends, without which the invitation would be refused.
    const auto family = std::make_shared<FamilyInfo>();
    for (const char* name : {"Leona", "Robert"}) family->AddMember(*Find(name).user);
    Find("Leona").user->family.record = family;
    AskAs("Leona", c2s_orvik::kEnterWait, SOrvikChoice{kOrvikThree, 0});
    const uint32_t roomId = Of("Leona").waitRoom->id;
    // True if Robert has come into Leona's room. Two empty pointers would be equal too, so this is
    // asked only while she has a room.
    const auto agree = [roomId](int32_t hero) {
        AskAs("Robert", c2s_orvik::kInviteAgree, SOrvikAgreement{roomId, false, {kOrvikThree, hero}});
        return Of("Robert").waitRoom == Of("Leona").waitRoom;
    };
    const auto invite = [] { AskAs("Leona", c2s_orvik::kInvitePlayer, Find("Robert").roleId); };

    invite();
    // An invitation has lapsed after 61 seconds. The second one lapses as well, and neither may
    // stand in the way of the third.
    clock.Pass(61'000);
    EXPECT_FALSE(agree(0));
    invite();
    clock.Pass(61'000);
    invite();
    EXPECT_TRUE(agree(0));

    AskAs("Robert", c2s_orvik::kChangeState);
    AskAs("Leona", c2s_orvik::kStartFight, true);
    EXPECT_TRUE(Of("Leona").waitRoom->isStarting);
    AskAs("Robert", c2s_orvik::kLeaveWait);
    EXPECT_FALSE(Of("Leona").waitRoom->isStarting) << "it searches on for a team that is gone";

    invite();
    EXPECT_TRUE(agree(0));
    AskAs("Leona", c2s_orvik::kKickPlayer, Find("Robert").roleId);
    invite();
    // Robert now waits in a room of his own and accepts with a hero he does not have. The refusal
    // must come before he is taken out of that room.
    AskAs("Robert", c2s_orvik::kEnterWait, SOrvikChoice{kOrvikOne, 0});
    EXPECT_FALSE(agree(127));
    EXPECT_TRUE(Of("Robert").waitRoom);
}

}  // namespace
}  // namespace localserver
