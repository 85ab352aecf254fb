// The screen over a fight on the servers: the player's controls and what the player sees. The test plays the server.

#include "client/core/client_events.h"
#include "client/scene/battle/battle_mode.h"
#include "client/scene/battle/map_client.h"
#include "client/scene/battle/screen/current_fight.h"
#include "client/systems/orvik_client.h"
#include "client/systems/sync/sync_system.h"
#include "common/battle/fighters.h"
#include "common/battle/skill/skill_container.h"
#include "common/battle/skill/skill_system.h"
#include "common/data/npc_table.h"
#include "common/model/creature/action.h"
#include "common/protocol/skill.h"
#include "common/protocol/sync.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/events.h"
#include "engine/pictures/textures.h"
#include "localserver/areas.h"
#include "tests/client/online_test.h"

namespace {

constexpr uint32_t kArena = 10;

// Logs in on real local servers but sets up most fights in the client alone: BeginFight() builds
// the map and both sides, and Say() broadcasts the steps that a server would announce. What the
// client sends still reaches the servers, where CountCasts() picks it up.
class PvpScreenTest : public OnlineTest {
protected:
    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(OnlineTest::SetUp());
        ASSERT_TRUE(ChooseServer(localserver::kVeteransServer) && BeginLogin() && AwaitGame());
    }
    void TearDown() override {
        // BeginFight() has lent the user a pointer to one of the heroes; it is taken back before
        // the game is torn down. There is no user if the login failed.
        if (GetUser()) GetUser()->SetServerFightHero(nullptr);
        OnlineTest::TearDown();
    }

    static CGameNpc& Hero(int slot = 0) { return *GetUser()->GetHeroes().GetHero(slot); }

    // The hero at 300, with friends behind it; foes from 560 on.
    bool BeginFight(EMapType type, int perSide, int lengthMs = 90000) {
        GetUser()->SetServerFightHero(&Hero());
        CMap* map = MapSystem()->Begin(kArena, type);
        // The lead is added on top, so that lengthMs is the time left when the fight proper
        // begins.
        map->clockMs = lengthMs + ClockLead(type);
        if (!MapSystem()->Show()) return false;
        for (int i = 0; i < perSide; ++i) {
            // Friends stand 55 apart to the left: 300, 245, 190. The foes go the other way: 560,
            // 615, 670. The two in front are thus 260 apart, which is out of reach for the hero's
            // attack.
            Enter(Hero(i), kOwnSide, 300 - 55.0f * static_cast<float>(i));
            CGameNpc* foe = CreateEnemy({static_cast<uint16_t>(106 + i), 60, 4, 9});
            foe->name = "Foe " + std::to_string(i);
            Enter(*foe, kEnemySide, 560 + 55.0f * static_cast<float>(i));
            // Ids are kept instead of pointers, because a foe may leave the map. The list is not
            // emptied by a second fight, whose foes are added behind the first ones.
            foes.push_back(foe->GetObjId());
        }
        Broadcast(EV_HeroEnterMap);
        // Comes last, when everybody is on the map and the map has been announced.
        Say(kServerFightRuns);
        return Settle();
    }
    static void Enter(CGameNpc& npc, ESide side, float x) {
        PrepareFighter(npc, side);
        npc.EnterMap(FightMap(), x);
    }
    static void Say(int step) { Broadcast(CEV_SERVER_FIGHT, step); }

    // How often the hero has cast since the last call.
    int CountCasts() {
        const auto system = static_cast<int16_t>(SkillSystem_Shared()->GetIndex());
        const std::string head = Bytes(kGameSystemMessage, system, int16_t{c2s_skill::kUse});
        int count = 0;
        // Taking the packets also removes them, so a test calls TakeReceived() first to drop what
        // the login has sent. A packet counts once, even if the head occurs in it twice.
        for (const std::string& packet : servers.TakeReceived(kRole)) count += packet.find(head) != packet.npos;
        return count;
    }
    static bool IsWalking(int direction) {
        const CAction* action = Hero().Action().GetCurAction();
        // The type is checked before the cast. A walk with a target does not count, since the
        // stick gives a direction: 1 to the right, -1 to the left.
        const auto* walk = action && action->type == ACT_MoveTo ? static_cast<const CActionMoveTo*>(action) : nullptr;
        return walk && !walk->hasTarget && walk->direction == direction;
    }
    static bool IsResultShown() { return FightMap() && FightMap()->settled; }

    std::vector<uint32_t> foes;
};

TEST_F(PvpScreenTest, OneThumbSteersWhileTheOtherStrikes) {
    const engine::Vec2 stick{200, 150};
    // Measured from the right edge, so that the point meets the button on a screen of any width.
    const engine::Vec2 attack{engine::ScreenSize().width - 86, 94};
    ASSERT_TRUE(BeginFight(kMapOrvikArena, 1));
    servers.TakeReceived(kRole);
    host.Press(stick);
    // Straight up: the stick is moved, but not to either side.
    host.Move(stick + engine::Vec2{0, 20});
    EXPECT_FALSE(IsWalking(1) || IsWalking(-1));
    host.Move(stick + engine::Vec2{-30, 0});
    EXPECT_TRUE(IsWalking(-1));
    host.Move(stick + engine::Vec2{30, 0});
    EXPECT_TRUE(IsWalking(1));

    // Out of reach the hero walks on. Within reach it attacks, and walks on afterwards.
    host.Press(attack, 1);
    Pass(200);
    EXPECT_TRUE(IsWalking(1));
    EXPECT_EQ(CountCasts(), 0);
    // 100 away is within reach.
    Hero().SetPosition(FindNpc(foes[0])->position.x - 100);
    Pass(200);
    EXPECT_EQ(CountCasts(), 1);
    host.Move(attack + engine::Vec2{-90, 0}, 1);  // off the button
    Pass(3000);
    EXPECT_EQ(CountCasts(), 0);
    EXPECT_TRUE(IsWalking(1));
    host.Lift(attack, 1);
    EXPECT_TRUE(IsWalking(1));
    host.Lift(stick);
    Pass(100);
    EXPECT_FALSE(IsWalking(1));
}

TEST_F(PvpScreenTest, ACharmedHeroHeedsNobody) {
    const engine::Vec2 stick{200, 150};
    ASSERT_TRUE(BeginFight(kMapOrvikArena, 1));
    Hero().charmCount = 1;
    host.Press(stick);
    host.Move(stick + engine::Vec2{30, 0});
    Pass(200);
    EXPECT_FALSE(IsWalking(1));
    Hero().charmCount = 0;
    // One unit further, so that the finger really moves. The charm is over, and the hero must obey
    // without a new press.
    host.Move(stick + engine::Vec2{31, 0});
    EXPECT_TRUE(IsWalking(1));
}

TEST_F(PvpScreenTest, ASkillIsCastOrThePlayerIsToldWhyNot) {
    const engine::Vec2 second{engine::ScreenSize().width - 176, 188};
    ASSERT_TRUE(BeginFight(kMapOrvikArena, 1));
    servers.TakeReceived(kRole);
    // The foe is still 260 away: the player is told, and nothing is sent to the servers.
    host.Tap(second);
    Frame();
    EXPECT_TRUE(Shows("MSG_USESKILL_DIS"));
    EXPECT_EQ(CountCasts(), 0);
    Hero().SetPosition(FindNpc(foes[0])->position.x - 100);
    host.Tap(second);
    Settle();
    EXPECT_EQ(CountCasts(), 1);
}

TEST_F(PvpScreenTest, TheHeadsFollowWhoIsThere) {
    ASSERT_TRUE(BeginFight(kMapOrvikArena, 3));
    CGameNpc* summoned = CreateEnemy({251, 60, 4, 9});  // the servers tell of it as of everybody else
    Enter(*summoned, kEnemySide, 500);
    Pass(100);
    EXPECT_FALSE(Shows(summoned->GetNpcInfo()->name));
    const auto nameOf = [this](int foe) { return FindNpc(foes[foe])->name; };
    const auto heightOf = [](const std::string& name) {
        const engine::Node* text = FindShownText(*engine::RunningScene(), name);
        // Heights grow upwards, and 0 stands for a name that is not shown.
        return text ? text->ToWorld({}).y : 0;
    };
    // Copied before the foe is dismissed, as it cannot be looked up by its id afterwards.
    const std::string first = nameOf(0);
    const float top = heightOf(first);
    EXPECT_GT(top, heightOf(nameOf(1)));
    CMap::Dismiss(*FindNpc(foes[0]));
    Pass(100);
    EXPECT_FALSE(Shows(first));
    // The second foe moves up into the place of the first, so the list has no gap.
    EXPECT_EQ(heightOf(nameOf(1)), top);
    EXPECT_GT(top, heightOf(nameOf(2)));
}

TEST_F(PvpScreenTest, TheClockStopsAtItsLastSecond) {
    ASSERT_TRUE(BeginFight(kMapPveOrvik, 1, 12'000));
    // 12 seconds less 6.5 leave 5.5, shown as 0:05. Another 8 go beyond the end, where the clock
    // must stay at 0:00 and not turn negative.
    Pass(6500);
    EXPECT_TRUE(Shows("0:05"));
    Pass(8000);
    EXPECT_TRUE(Shows("0:00"));
}

TEST_F(PvpScreenTest, ASkillOnTheServersBringsTheNight) {
    constexpr int kNight = 2;
    ASSERT_TRUE(BeginFight(kMapOrvikArena, 1));
    const auto system = static_cast<int16_t>(SystemSync()->GetIndex());
    ASSERT_TRUE(servers.Send(kRole, Bytes(kGameSystemMessage, system, int16_t{s2c_sync::kMapBackground}, "night",
                                          "battle_night", 2600u)) &&
                Settle());
    // The picture is read in the background; without this wait the check could come before it is
    // there.
    engine::AwaitBackgroundTextures();
    Pass(100);
    EXPECT_TRUE(engine::RunningScene()->Child<engine::Node>(kNight));
    // The message asks for 2600, and the two checks lie on either side of it, at 100 and 3100.
    Pass(3000);
    EXPECT_FALSE(engine::RunningScene()->Child<engine::Node>(kNight));
}

// A room may report its end again, and a server may let the player go only after the player has left.
TEST_F(PvpScreenTest, TheFirstEndCountsAndLeadsOut) {
    int results = 0;
    bool hasLeft = false;
    // Replaces what the arena does at its end, so that the test can count. The callbacks refer to
    // the two variables above, which therefore have to be declared first and outlive it.
    const RegisterBattleMode arena(kMapOrvikArena, [&](SBattleMode& mode) {
        mode.isWon = [](const CMap&) { return false; };
        mode.onResultShown = [&results](CMap&, bool) { ++results; };
        mode.leave = [&hasLeft](CMap&, SBattleMode::ELeave) { hasLeft = true; };
    });
    ASSERT_TRUE(BeginFight(kMapOrvikArena, 1));
    host.Press({200, 150});
    host.Move({240, 150});
    EXPECT_TRUE(IsWalking(1));
    Say(kServerFightDecided);
    // A second end right after the first: it must not start the result again.
    Say(kServerFightTimeUp);
    Pass(1000);
    EXPECT_FALSE(IsWalking(1));
    host.Move({160, 150});
    EXPECT_FALSE(IsWalking(-1));
    // 5000 have passed since the end and the result is not due; with the next 1000 it is.
    Pass(4000);
    EXPECT_FALSE(IsResultShown());
    Pass(1000);
    ASSERT_TRUE(IsResultShown());
    // The end is reported once more after the result is shown. The following 6000 would be enough
    // for a second result, so the count of 1 proves that it was ignored.
    Say(kServerFightDecided);
    Pass(6000);
    EXPECT_EQ(results, 1);

    ASSERT_TRUE(TapText("END_TO_LEVEL"));
    Pass(1000);
    EXPECT_TRUE(hasLeft);
    // The button has asked to leave, but the fight is still there. The heroes' window has to wait
    // until the map is gone.
    EXPECT_FALSE(FindWindow(kFuncHeroes));
    MapSystem()->Leave();  // as the server's answer does
    EXPECT_TRUE(Await([] { return FindWindow(kFuncHeroes) != nullptr; }));
}

TEST_F(PvpScreenTest, OnlyADuelCanLoseItsServer) {
    ASSERT_TRUE(BeginFight(kMapPveOrvik, 1));
    // On the ladder this step is passed over, and the fight still ends normally afterwards.
    Say(kServerFightBroken);
    Pass(500);
    EXPECT_FALSE(Shows("LBSE_NET_ERROR1"));
    Say(kServerFightDecided);
    Pass(6000);
    EXPECT_TRUE(IsResultShown());
    MapSystem()->Leave();
    Settle();

    ASSERT_TRUE(BeginFight(kMapDuel, 1));
    Say(kServerFightBroken);
    Pass(500);
    // A tap outside must not close the box, because its button is what leads the player out.
    host.Tap({20, 300});  // beside the box
    EXPECT_TRUE(Shows("LBSE_NET_ERROR1"));
    ASSERT_TRUE(TapText("BUTTON_OK"));
    EXPECT_TRUE(Await([] { return Hud() && !FightMap(); }));
}

TEST_F(PvpScreenTest, WhoLosesHisConnectionIsToldThatHeHasLostTheFight) {
    // A fight that was already decided cannot be lost through the link, so nothing is said in the
    // first round. In the second the message waits until the fight has been left.
    for (const bool isDecided : {true, false}) {
        ASSERT_TRUE(BeginFight(kMapPveOrvik, 1));
        if (isDecided) Say(kServerFightDecided);
        ASSERT_TRUE(DropConnection() && AwaitReconnect());
        EXPECT_EQ(BoxText(), "");  // the fight is still shown
        MapSystem()->Leave();
        ASSERT_TRUE(Await([] { return Hud() != nullptr; }) && Settle());
        EXPECT_EQ(BoxText(), isDecided ? "" : LanStringFind("BATTLE_LINK_LOST"));
    }
}

// Against the servers, which decide every blow.
TEST_F(PvpScreenTest, TwoThumbsWinInTheArena) {
    const engine::Vec2 stick{200, 150};
    const engine::Vec2 corner{engine::ScreenSize().width, 0};
    OrvikSystem()->Send_EnterHall();
    Settle();
    OrvikSystem()->CheckEnterWait(*GetUser());  // which chooses a hero
    OrvikSystem()->Send_EnterWait(kOrvikOne);
    Settle();
    OrvikSystem()->Send_StartFight(true);
    ASSERT_TRUE(AwaitOverTime(20, [] { return FightScene() != nullptr; }));
    Pass(1000);
    KeepPicture("arena-begins");

    host.Press(stick);
    host.Move(stick + engine::Vec2{50, 0});
    // The same place as the attack button in the first test, held down by finger 1 for the whole
    // fight.
    host.Press(corner + engine::Vec2{-86, 94}, 1);
    // 900 steps of 100 make 90 seconds, the usual length of a fight. It stops earlier when the
    // result is shown or the map is gone.
    for (int tenth = 0; tenth < 900 && FightMap() && !IsResultShown(); ++tenth) {
        Pass(100);
        // Twice a second a third finger taps another button, while the other two stay down.
        if (tenth % 5 == 0) {
            host.Press(corner + engine::Vec2{-72, 226}, 2);
            host.Lift(corner + engine::Vec2{-72, 226}, 2);
        }
        if (tenth == 115) KeepPicture("arena-fight");
    }
    Pass(500);
    KeepPicture("arena-result");
    EXPECT_TRUE(IsResultShown());
    EXPECT_TRUE(FightMap() && IsFightWon(*FightMap()));
    host.Lift(stick);
    ASSERT_TRUE(TapText("END_BUTTON_LEAVE"));
    EXPECT_TRUE(Await([] { return Hud() && !FightMap(); }));
}

// Runs the same pictures on several screens. The size and the language are set before the base
// class starts the game, which is then built with them.
class PvpPictures : public PvpScreenTest, public testing::WithParamInterface<int> {
protected:
    void SetUp() override {
        UseScreen(kDesignSizes[GetParam()]);
        if (GetParam() == 1) UseChinese();
        PvpScreenTest::SetUp();
    }
};

TEST_P(PvpPictures, ArenaAndDuel) {
    const RegisterBattleMode arena(kMapOrvikArena,
                                   [](SBattleMode& mode) { mode.isWon = [](const CMap&) { return false; }; });
    ASSERT_TRUE(BeginFight(kMapOrvikArena, 5));
    // Brings different states into one picture: full fury, a friend at a third of its health, a
    // skill cooling down and a dead foe.
    Hero().data.fury = 1000;
    Hero(2).data.hp /= 3;
    Hero().Skills().SetCoolDown(Hero().Skills().GetColorSkill(1));
    FindNpc(foes[1])->Die(nullptr, 0);
    Pass(3000);
    KeepPicture("pvp-arena");
    // Now the opposite: a foe within reach and no skill cooling down.
    Hero().SetPosition(FindNpc(foes[0])->position.x - 100);
    Hero().Skills().ResetTime();
    Pass(300);
    KeepPicture("pvp-ready");
    Say(kServerFightTimeUp);
    Pass(1000);
    KeepPicture("pvp-time-up");
    // Together 6000 since the end, when the result is shown; isWon above makes it a defeat.
    Pass(5000);
    KeepPicture("pvp-defeat");
    MapSystem()->Leave();
    Settle();

    const RegisterBattleMode duel(kMapDuel, [](SBattleMode& mode) {
        // A duel shows a whole line of heroes, so all five are named here.
        mode.watchedHeroes = [](const CGameUser&) { return LineUp{0, 1, 2, 3, 4}; };
        mode.isWon = [](const CMap&) { return true; };
    });
    ASSERT_TRUE(BeginFight(kMapDuel, 5));
    Pass(3000);
    KeepPicture("pvp-duel");
    Say(kServerFightDecided);
    // Halfway to the result the winners strike their pose; 3000 later the result covers the scene.
    Pass(3000);
    KeepPicture("pvp-pose");
    Pass(3000);
    KeepPicture("pvp-won");
    MapSystem()->Leave();
    Settle();

    // The duel's mode is still registered, so this fight looks like the last one until its server
    // is lost.
    ASSERT_TRUE(BeginFight(kMapDuel, 5));
    Say(kServerFightBroken);
    Pass(500);
    KeepPicture("pvp-broken");
}

// The end is left out: 0, 1 and 2 are run, and 1 is the one in Chinese.
INSTANTIATE_TEST_SUITE_P(Sizes, PvpPictures, testing::Range(0, 3));

}  // namespace
