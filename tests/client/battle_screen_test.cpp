// The screen over a battle that the client runs: its waves, controls and result, against the local servers.

#include <cfloat>

#include "client/scene/battle/battle_mode.h"
#include "client/scene/battle/map_client.h"
#include "client/scene/battle/map_scene.h"
#include "client/scene/battle/screen/current_fight.h"
#include "client/systems/battle_client.h"
#include "client/ui/guide/guide_layer.h"
#include "client/ui/kit/hero_head.h"
#include "common/battle/ai/ai_object.h"
#include "common/battle/battle_events.h"
#include "common/data/npc_table.h"
#include "common/systems/hero/hero_container.h"
#include "engine/pictures/sheets.h"
#include "engine/pictures/sprite.h"
#include "engine/tree/clock.h"
#include "engine/widgets/image_view.h"
#include "qo_lib/lua.h"
#include "tests/client/online_test.h"
#include "tests/common/formula_test.h"

namespace {

constexpr int kFirstStage = 1;
// Three heroes and two empty places. The tests count on three living fighters of the own side and
// on heroes 0 and 2 being among them.
constexpr LineUp kThree = {0, 1, 2, kNoHero, kNoHero};

// Plays whole stages the way a player does: it enters through the battle system, taps what is
// visible and waits for the servers' answers. Fights are shortened by felling fighters directly,
// while waves, result and way out run their usual course.
class BattleScreenTest : public OnlineTest {
protected:
    void SetUp() override {
        // Nobody speaks until a test sets the global "dialogue".
        WriteFile("Lua/story.lua", R"(
            dialogue = ""
            function GetTalkTimeAndPos() return 0.5, 0 end
            function GetNodeTalk() return dialogue, "", "" end
            function IsBattleTalk() return 0 end)");
        // The script is written before the base set-up runs. A fatal failure in there returns only
        // from that function, so it takes this macro to stop here as well.
        ASSERT_NO_FATAL_FAILURE(OnlineTest::SetUp());
        ASSERT_TRUE(EnterGame());
    }

    // False at once when the battle system refuses the stage; otherwise waits until the scene
    // exists and has settled.
    bool EnterStage(int stageId = kFirstStage) {
        BattleSystem()->SenderSaveLineup(kMapGeneral, kThree);
        if (BattleSystem()->EnterBattle(stageId, kMapGeneral, {kThree, {}}) != kBattleOk) return false;
        return Await([] { return FightScene() != nullptr; }) && Settle(2);
    }

    static int CountLiving(ESide side) {
        int living = 0;
        ForEachFighter([&](CGameNpc& npc, CDisplayNpc&) { living += npc.side == side && !npc.IsDead(); });
        return living;
    }
    // Fells the living fighters of one side except the first ones, as many as are spared. With
    // three alive and two spared the counter goes 1, 0, -1, and only the third falls. The counter
    // comes last in the condition, so the dead and the other side use up none of it.
    static void Fell(ESide side, int spared = 0) {
        ForEachFighter([&](CGameNpc& npc, CDisplayNpc&) {
            if (npc.side == side && !npc.IsDead() && --spared < 0) npc.Die(nullptr, 0);
        });
    }
    // Checks before each step of 100 ms, so a condition that already holds costs no time. It is
    // evaluated once more for the result, which matters for conditions that act, such as those
    // that fell enemies.
    bool PassUntil(int seconds, const std::function<bool()>& condition) {
        for (int i = 0; i < seconds * 10 && !condition(); ++i) Pass(100);
        return condition();
    }
    bool WinWaves() {
        Pass(10000);  // the server believes no faster win
        // Felling is repeated at every check because each wave brings new enemies; the loop ends
        // with the result.
        return PassUntil(60, [] {
            Fell(kEnemySide);
            return IsResultShown();
        });
    }
    // False without a map too, so it can be asked at any time, even after the fight is gone.
    static bool IsResultShown() { return FightMap() && FightMap()->settled; }
    bool LeaveResult() {
        const engine::Node* leave = FindShownText(*engine::RunningScene(), LanStringFind("END_BUTTON_LEAVE"));
        if (!leave) return false;
        // The place is worked out before the first tap, since that tap may take the label away.
        const engine::Vec2 place = leave->ToWorld(leave->Middle());
        host.Tap(place);
        host.Tap(place);  // the second is one too many
        Pass(300);
        if (Shows("BUTTON_OK")) TapText("BUTTON_OK");  // a new level
        return IsInHub();
    }
    bool IsInHub() {
        return Await([] { return Hud() != nullptr && !FightMap(); });
    }

    // Searches depth first for a visible node that shows the named picture, and gives null if
    // there is none. Texture and area are compared because the node is only asked for its frame,
    // not for a name.
    static engine::Node* Find(const std::string& frameName, engine::Node* root = engine::RunningScene()) {
        const engine::Frame frame = engine::FindFrame(frameName);
        const auto shows = [&](const auto* picture) {
            return picture && root->IsShown() && picture->GetFrame().texture == frame.texture &&
                   picture->GetFrame().area == frame.area;
        };
        // Two unrelated casts share one check; a cast that fails gives null, which the check turns
        // down first.
        if (shows(dynamic_cast<engine::Sprite*>(root)) || shows(dynamic_cast<engine::ImageView*>(root))) return root;
        for (const auto& child : root->Children()) {
            if (engine::Node* found = Find(frameName, child.Get())) return found;
        }
        return nullptr;
    }
    // The frame after the tap lets the game act on it before the caller looks. Without such a
    // picture nothing is tapped and the result is false.
    bool TapFrame(const std::string& frameName) {
        engine::Node* node = Find(frameName);
        if (node) host.Tap(node->ToWorld(node->Middle()));
        Frame();
        return node != nullptr;
    }
    // Holds after every way out of a fight: both pauses and the speed outlive the scene, so one
    // left behind would stop or hurry whatever comes next.
    void ExpectTimeRuns() {
        EXPECT_FALSE(App()->Clocks().IsBattlePaused());
        EXPECT_FALSE(App()->Clocks().IsSkillPaused());
        EXPECT_EQ(engine::TimeScale(), 1);
    }
};

TEST_F(BattleScreenTest, AStageIsWonWaveByWave) {
    ASSERT_TRUE(EnterStage());
    EXPECT_TRUE(Shows("1/3"));
    EXPECT_EQ(CountLiving(kOwnSide), 3);
    for (const char* wave : {"2/3", "3/3"}) {
        Fell(kEnemySide);
        // Every check that does not yet see the new wave measures afresh, so the value kept is
        // from the last look before the change. The heroes must all have walked off the right edge
        // by then. If the wave were there at the first look, the zero would fail the test.
        float hindmost = 0;  // right before the next wave
        ASSERT_TRUE(PassUntil(20, [&] {
            if (Shows(wave)) return true;
            hindmost = FLT_MAX;
            ForEachFighter([&](CGameNpc& npc, CDisplayNpc& figure) {
                if (IsOwn(npc)) hindmost = std::min(hindmost, figure.Position().x);
            });
            return false;
        })) << wave;
        EXPECT_GT(hindmost, engine::ScreenSize().width);
        EXPECT_GT(CountLiving(kEnemySide), 0);
        // the speaker still waits for the player
        EXPECT_FALSE(GetUser()->GetHeroes().GetHero(0)->GetAI()->bigSkillFirst);
    }
    Fell(kOwnSide, 2);  // one star less
    Fell(kEnemySide);
    ASSERT_TRUE(PassUntil(20, IsResultShown));
    Pass(2000);
    EXPECT_EQ(FightMap()->stars, 2);
    ASSERT_TRUE(LeaveResult());

    const SUserSubBattleInfo* record = GetUser()->GetBattle().FindUserSubBattleInfo(kFirstStage);
    ASSERT_TRUE(record);
    EXPECT_EQ(record->stars, 2);
    EXPECT_EQ(record->plays, 1);
    ExpectTimeRuns();
}

TEST_F(BattleScreenTest, EachWaveHasTheWholeTimeAndBringsFury) {
    ASSERT_TRUE(EnterStage());
    Pass(3000);
    CGameNpc& hero = *GetUser()->GetHeroes().GetHero(0);
    const uint32_t end = FightMap()->endTime;
    Fell(kEnemySide);
    // Emptied after the enemies fall, so that what the hero has when healed is the recovery
    // between waves and nothing earned by fighting.
    hero.data.fury = 0;
    int fury = 0;
    ASSERT_TRUE(PassUntil(20, [&] {
        // Taken at the first check that sees the healing; fury gained later must not be mixed in.
        if (hero.marks.healed && !fury) fury = hero.data.fury;
        return Shows("2/3");
    }));
    EXPECT_EQ(fury, hero.data.Value(kAttrMpRecovery));
    // The first wave has used more than three seconds. If the new one only had the time that was
    // left, the end would not move; with the whole time it moves by at least what was used.
    EXPECT_GT(FightMap()->endTime - end, 3000u);
}

TEST_F(BattleScreenTest, ASummonedCreatureCostsNoStar) {
    ASSERT_TRUE(EnterStage());
    Pass(3000);
    CGameNpc* hero = GetUser()->GetHeroes().GetHero(0);
    ASSERT_TRUE(Evaluate("AddBattleNpc(201)", SExprContent(hero)));
    EXPECT_EQ(CountLiving(kOwnSide), 4);
    ForEachFighter([](CGameNpc& npc, CDisplayNpc&) {
        // Only a summoned creature has a creator, so the three heroes are left alone.
        if (npc.creatorId) npc.Die(nullptr, 0);
    });
    Pass(1000);
    EXPECT_EQ(CountLiving(kOwnSide), 3);
    EXPECT_EQ(FightMap()->stars, 3);
}

TEST_F(BattleScreenTest, APauseStopsTheClockAndEndsWithTheFight) {
    ASSERT_TRUE(EnterStage());
    Pass(2000);
    const uint32_t now = GetLocalMSecond();
    ASSERT_TRUE(TapFrame("button_15.png"));
    Pass(5000);
    // Five seconds go by, but the clock may move by 100 ms at most, which leaves room for the
    // frame that handles the tap.
    EXPECT_LE(GetLocalMSecond() - now, 100);
    ASSERT_TRUE(TapFrame("button_32.png"));
    Pass(1000);
    EXPECT_GE(GetLocalMSecond() - now, 900);

    // Paused again and left from the pause: the stage does not count as finished, and it can be
    // entered and won right afterwards.
    ASSERT_TRUE(TapFrame("button_15.png"));
    ASSERT_TRUE(TapFrame("button_29.png"));
    ASSERT_TRUE(IsInHub());
    ExpectTimeRuns();
    EXPECT_FALSE(GetUser()->GetBattle().IsFinishSubBattle(kFirstStage));

    ASSERT_TRUE(EnterStage());
    ASSERT_TRUE(WinWaves());
}

TEST_F(BattleScreenTest, TheFightWaitsWhileThePlayerIsAskedWhetherToLeave) {
    ASSERT_TRUE(EnterStage());
    Pass(2000);
    for (const bool isAnswered : {true, false}) {  // not every channel tells the answer
        const uint32_t now = GetLocalMSecond();
        host.Strike(engine::Key::kBack);
        // The second press must not leave a pause behind that a single answer fails to lift.
        host.Strike(engine::Key::kBack);
        Pass(3000);
        EXPECT_LE(GetLocalMSecond() - now, 100);
        // Without an answer from the dialog, a touch on the game itself shows that the player is
        // back.
        isAnswered ? java.AnswerDialog(false) : host.Tap({300, 300});
        Pass(1000);
        EXPECT_GE(GetLocalMSecond() - now, 900);
    }
    ASSERT_TRUE(TapFrame("button_15.png"));
    host.Strike(engine::Key::kBack);
    java.AnswerDialog(false);
    // The player had paused before the question, so the answer must not let the fight run on.
    EXPECT_TRUE(App()->Clocks().IsBattlePaused());
}

TEST_F(BattleScreenTest, OnlyAHurtHeroIsHealedAfterAWave) {
    ASSERT_TRUE(EnterStage());
    ForEachFighter([](CGameNpc& npc, CDisplayNpc&) {
        if (!IsOwn(npc)) return;
        npc.data[kAttrMaxHp].base = npc.data.hp = 5000;
        npc.data[kAttrHpRecovery].base = 700;
    });
    // 300 short of 5000, so of the recovery of 700 only 300 can be used. The other heroes are
    // full, and a "+700" would mean that the limit was ignored.
    GetUser()->GetHeroes().GetHero(0)->data.hp = 4700;
    Fell(kEnemySide);
    ASSERT_TRUE(PassUntil(5, [] { return Shows("+300"); }));
    EXPECT_FALSE(Shows("+700"));
}

TEST_F(BattleScreenTest, ADialogueHoldsTheFight) {
    // Lines are separated by bars, each with a number and a semicolon before its text. The middle
    // one lacks these and is passed over, so a single tap leads from the first line to the last.
    GameScript()->Set("dialogue", "2;Halt!|a damaged line|1;Or not.");
    ASSERT_TRUE(EnterStage());
    ASSERT_TRUE(PassUntil(10, [] { return Shows("Halt!"); }));
    const uint32_t now = GetLocalMSecond();
    Pass(1000);
    EXPECT_LE(GetLocalMSecond() - now, 100);
    ASSERT_TRUE(TapFrame("button_15.png"));  // any tap continues, and does nothing else
    ASSERT_TRUE(Shows("Or not."));
    // A line that nobody taps away goes by itself after about five seconds.
    Pass(5100);
    EXPECT_FALSE(Shows("Or not."));
    ExpectTimeRuns();
    ASSERT_TRUE(WinWaves());
}

TEST_F(BattleScreenTest, AReadyHeroCastsWhenHisHeadIsTapped) {
    // Records who casts, in order, so the test can tell no cast from one and one from two.
    struct Casts : qo_lib::QoObject {
        Casts() { Listen(EVENT_USE_BIG_SKILL, this, &Casts::Hear); }
        void Hear(CGameCreature* caster) { heroes.push_back(caster->GetObjId()); }
        std::vector<uint32_t> heroes;
    } casts;
    ASSERT_TRUE(EnterStage());
    Pass(3000);
    EXPECT_TRUE(casts.heroes.empty());
    CGameNpc& hero = *GetUser()->GetHeroes().GetHero(0);
    hero.AddFury(CGameCreature::kMaxFury);
    Pass(100);
    ASSERT_TRUE(TapText(hero.GetNpcInfo()->name));  // on the head's name there is nothing to tap
    EXPECT_TRUE(casts.heroes.empty());
    ASSERT_TRUE(TapFrame(hero.GetNpcInfo()->head));
    EXPECT_EQ(casts.heroes, std::vector{hero.GetObjId()});

    // A pause in the middle of the show, and out.
    Pass(100);
    // The cast has stopped the world already and the pause comes on top; leaving has to end both.
    ASSERT_TRUE(TapFrame("button_15.png"));
    ASSERT_TRUE(TapFrame("button_29.png"));
    ASSERT_TRUE(IsInHub());
    ExpectTimeRuns();
}

// Again and again, until the player has followed it.
TEST_F(BattleScreenTest, TheGuideTellsOfABigSkillWhileOneCanBeCast) {
    constexpr int kStep = 6;
    GetUser()->guide.jump = false;
    ASSERT_TRUE(EnterStage());
    Pass(3000);
    const auto guide = [] { return ShownNodes<CGameGuideLayer>(); };
    CGameNpc& hero = *GetUser()->GetHeroes().GetHero(0);
    // The guide comes and goes with the fury, and being shown does not finish the step. Only the
    // tap below does.
    for (const bool canCast : {true, false, true}) {
        hero.data.fury = canCast ? CGameCreature::kMaxFury : 0;
        Pass(300);
        ASSERT_EQ(guide().size(), canCast ? 1u : 0u);
        EXPECT_FALSE(GetUser()->IsGuideFinished(kStep));
    }
    const engine::Rect place = guide().front()->GetTouchArea();
    host.Tap({place.x + place.width / 2, place.y + place.height / 2});
    Frame();
    EXPECT_TRUE(App()->Clocks().IsSkillPaused());
    EXPECT_TRUE(GetUser()->IsGuideFinished(kStep));
}

TEST_F(BattleScreenTest, AHeadThatHasShoneIsAsLargeAsBefore) {
    ASSERT_TRUE(EnterStage());
    Pass(3000);
    CGameNpc& hero = *GetUser()->GetHeroes().GetHero(0);
    // Interrupts the shining at sixteen different moments, from 25 to 400 ms. Fifty milliseconds
    // later each head must be back at exactly its own size, or repeated shining would make it grow
    // or shrink.
    for (int shining = 25; shining <= 400; shining += 25) {
        hero.AddFury(CGameCreature::kMaxFury);
        Pass(shining);
        hero.data.fury = 0;
        Pass(50);
        for (const CHeroHead* head : ShownNodes<CHeroHead>()) EXPECT_EQ(head->Scale(), (engine::Vec2{1, 1})) << shining;
    }
}

TEST_F(BattleScreenTest, AHeroWalksWhereHeIsDragged) {
    ASSERT_TRUE(EnterStage());
    Pass(3000);
    CGameNpc& hero = *GetUser()->GetHeroes().GetHero(2);
    const CDisplayNpc& figure = *FightScene()->FindCreature(hero.GetObjId());
    // Given in the figure's own coordinates, ten below its top, and turned into a place on the
    // screen.
    const engine::Vec2 start = figure.ToWorld({0, figure.Height() - 10});  // by the hat
    // The goal lies far beyond the screen; the hero has to stop within the last 25 units before
    // the right edge.
    host.Drag(start, {5000, start.y});
    EXPECT_TRUE(PassUntil(1, [&hero] { return hero.GetAI()->IsUserMoving(); }));  // with the hero's next decision
    ASSERT_TRUE(PassUntil(10, [&hero] { return hero.position.x > engine::ScreenSize().width - 25; }));
    EXPECT_LT(hero.position.x, engine::ScreenSize().width);
}

TEST_F(BattleScreenTest, ChestsAreCountedWhetherTappedOrNot) {
    ASSERT_TRUE(EnterStage());
    // Replaces what the first wave drops while the fight is already on: three pieces of item 2001.
    GetUser()->GetBattle().waveDrops[0] = {{2001, 3}};
    Pass(2000);
    uint32_t enemyId = 0;
    ForEachFighter([&enemyId](CGameNpc& npc, CDisplayNpc&) {
        if (!IsOwn(npc)) enemyId = npc.GetObjId();
    });
    while (FightMap()->GetDropSlots()[0].items.size() != 3) FightMap()->AllotItem(1);
    // The first slot now holds all three pieces. The amount goes to one enemy and is shown with a
    // separator for the thousands when that enemy falls.
    FightMap()->AddEnemyObjId(0, static_cast<int32_t>(enemyId), 70000);
    Fell(kEnemySide);
    Pass(650);
    KeepPicture("fight-chests");
    EXPECT_TRUE(Shows("70,000"));
    // Only one chest is tapped and counts at once. The other two are collected on their own, which
    // brings the count to 3 and leaves no chest behind.
    ASSERT_TRUE(TapFrame("box.png"));
    Pass(550);
    EXPECT_TRUE(Shows("1"));
    Pass(1000);
    EXPECT_TRUE(Shows("3"));
    EXPECT_FALSE(Find("box.png"));
}

TEST_F(BattleScreenTest, SpeedAndAutomaticModeOutlastTheFight) {
    ASSERT_TRUE(EnterStage());
    ASSERT_TRUE(TapFrame("speedup.png"));
    EXPECT_TRUE(Shows("x1"));
    // Below the needed level the tap changes nothing but tells from which level the speed is
    // available.
    EXPECT_TRUE(Shows(FormatText(LanStringFind("SPEED_FROM_LEVEL"), 2)));
    GetUser()->data.level = 2;
    ASSERT_TRUE(TapFrame("speedup.png") && TapFrame("button_16.png"));
    EXPECT_EQ(engine::TimeScale(), 2);
    ASSERT_TRUE(WinWaves());
    // The double speed ends with the result, before the player leaves, while the choice itself is
    // kept for the next fight.
    EXPECT_EQ(engine::TimeScale(), 1);
    Pass(2000);
    ASSERT_TRUE(LeaveResult());
    ExpectTimeRuns();

    ASSERT_TRUE(EnterStage(2));
    EXPECT_TRUE(Shows("x2"));
    EXPECT_TRUE(Find("button_16_s.png"));
    EXPECT_EQ(engine::TimeScale(), 2);
}

TEST_F(BattleScreenTest, AFightHasItsOwnMusicWhateverWindowItEnds) {
    ASSERT_TRUE(OpenWindow(kFuncCampWar));  // closing this one restores the city's
    ASSERT_TRUE(EnterStage());
    EXPECT_EQ(speaker.music, "battle.ogg");
    ASSERT_TRUE(TapFrame("button_15.png") && TapFrame("button_29.png") && IsInHub());
    Frame();
    EXPECT_EQ(speaker.music, "city.ogg");
}

TEST_F(BattleScreenTest, AFightOutlastsTheConnectionEvenInAPause) {
    ASSERT_TRUE(EnterStage());
    ASSERT_TRUE(TapFrame("button_15.png"));
    // The connection breaks while the fight is paused. Nothing may cover the screen meanwhile,
    // since the fight runs on the client and needs the servers only for its result.
    ASSERT_TRUE(servers.Drop(kRole) && Settle());
    Pass(5000);
    EXPECT_FALSE(IsMasked());
    ASSERT_TRUE(TapFrame("button_32.png"));
    ASSERT_TRUE(AwaitReconnect());
    ASSERT_TRUE(WinWaves());
    Pass(2000);
    ASSERT_TRUE(LeaveResult() && Settle());
    // The win reaches the servers over the new connection and is counted once, with all its stars.
    EXPECT_EQ(GetUser()->GetBattle().GetPlayBattlCount(kFirstStage), 1);
    EXPECT_EQ(GetUser()->GetBattle().GetBattleStar(kFirstStage), 3);
    ExpectTimeRuns();
}

TEST_F(BattleScreenTest, SomeStagesArePlayedWithoutControls) {
    constexpr int kLockedStage = 17;
    // Puts the map together by hand instead of entering through the battle system, so the stage
    // needs no earlier wins.
    CMap* map = MapSystem()->Begin(1, kMapGeneral);
    map->user = GetUser();
    map->stage = BattleSystem()->FindSubBattleInfo(kLockedStage);
    // The stage must really lock something; otherwise the missing buttons would prove nothing.
    ASSERT_TRUE(map->stage && !map->stage->maskMove.empty() && MapSystem()->Show());
    Pass(100);
    EXPECT_FALSE(Find("button_15.png") || Find("button_16.png"));
    EXPECT_TRUE(Find("speedup.png"));
}

TEST_F(BattleScreenTest, ALostFightLeadsOnlyOut) {
    ASSERT_TRUE(EnterStage());
    // Both sides fall before any time passes. That counts as a defeat, and the revival a second
    // later does not turn it round.
    Fell(kOwnSide);
    Fell(kEnemySide);  // in the same moment
    Pass(1000);
    GetUser()->GetHeroes().GetHero(0)->Revive(nullptr, 1);  // too late
    ASSERT_TRUE(PassUntil(10, IsResultShown));
    Pass(500);
    EXPECT_EQ(FightMap()->stars, 0);
    EXPECT_FALSE(Find("button_15.png"));
    EXPECT_FALSE(Find("button_16.png"));
    ASSERT_TRUE(TapText("END_TO_LEVEL"));
    ASSERT_TRUE(IsInHub());
    EXPECT_FALSE(GetUser()->GetBattle().IsFinishSubBattle(kFirstStage));
}

TEST_F(BattleScreenTest, AWinStaysAWinWhoeverFallsAfterIt) {
    ASSERT_TRUE(EnterStage());
    ASSERT_TRUE(PassUntil(60, [] {
        Fell(kEnemySide);
        return Shows("3/3");
    }));
    Fell(kEnemySide);
    Pass(500);
    Fell(kOwnSide);
    ASSERT_TRUE(PassUntil(10, IsResultShown));
    // Losing all heroes after the last enemy costs stars, but a win keeps at least one.
    EXPECT_EQ(FightMap()->stars, 1);
}

TEST_F(BattleScreenTest, WhenTheTimeIsUpTheFightIsLost) {
    ASSERT_TRUE(EnterStage());
    // With this many hit points nobody falls within the second that is left, so only the clock can
    // end the fight.
    ForEachFighter([](CGameNpc& npc, CDisplayNpc&) { npc.data[kAttrMaxHp].base = npc.data.hp = 1'000'000'000; });
    FightMap()->endTime = GetLocalMSecond() + 1000;
    Pass(1500);
    EXPECT_TRUE(Find("font_107.png"));
    // The end of the time is announced first; the result follows within the next seconds.
    EXPECT_FALSE(IsResultShown());
    ASSERT_TRUE(PassUntil(7, IsResultShown));
    EXPECT_EQ(FightMap()->stars, 0);
    EXPECT_TRUE(Find("font_52.png"));
}

// Some enemies are struck as long as there is time, and the servers tell later what that was worth.
TEST_F(BattleScreenTest, AFightThatLastsToItsEndIsNoDefeatAndHasItsGains) {
    std::vector<std::string> gains;
    const RegisterBattleMode mode(kMapGeneral, [&gains](SBattleMode& rules) {
        rules.mayLastToItsEnd = true;
        // The list is held by reference and copied at each call, so the screen sees a later change
        // if it asks again.
        rules.gains = [&gains](const CMap&, bool) { return gains; };
    });
    ASSERT_TRUE(EnterStage());
    ForEachFighter([](CGameNpc& npc, CDisplayNpc&) { npc.data[kAttrMaxHp].base = npc.data.hp = 1'000'000'000; });
    FightMap()->endTime = GetLocalMSecond() + 1000;
    ASSERT_TRUE(PassUntil(9, IsResultShown));
    EXPECT_TRUE(Find("font_107.png"));
    EXPECT_FALSE(Find("font_52.png"));
    // Filled only once the result is on the screen, as when the servers answer late; the new line
    // has to appear without any tap.
    gains = {"Rank 7"};
    Pass(500);
    EXPECT_TRUE(Shows("Rank 7"));
    EXPECT_TRUE(LeaveResult());
}

// A mode of which the screen knows nothing.
TEST_F(BattleScreenTest, AModeTellsWhatDiffersInItsFights) {
    constexpr uint8_t kNewType = 99;
    std::string calls;
    // The mode sets its rules through a function and notes each call in the string, which shows
    // both what was called and in which order.
    const RegisterBattleMode mode(kNewType, [&calls](SBattleMode& rules) {
        rules.hasPause = false;
        rules.automatic = SBattleMode::kAutomaticAlways;
        rules.reportEnd = [&calls](CMap& map) { calls += map.stars > 0 ? "won " : "lost "; };
        rules.onResultShown = [&calls](CMap&, bool won) { calls += won ? "shown " : "?"; };
        rules.leave = [&calls](CMap&, SBattleMode::ELeave how) {
            calls += how == SBattleMode::kLeaveToWindow ? "left " : "?";
            // With its own way of leaving, the mode has to end the map itself, or LeaveResult
            // would wait for the hub in vain.
            MapSystem()->Leave();
        };
    });
    CMap* map = MapSystem()->Begin(1, kNewType);
    ASSERT_TRUE(map && MapSystem()->Show());
    ASSERT_TRUE(Settle(2));
    EXPECT_FALSE(Find("button_15.png") || Find("button_16.png"));
    EXPECT_FALSE(Shows("1/1"));
    ASSERT_TRUE(PassUntil(10, IsResultShown));  // nobody has joined
    Pass(500);
    ASSERT_TRUE(LeaveResult());
    // The end is reported first, then the result is shown, then the player leaves. The question
    // mark stands for a result shown as not won, because a side without fighters loses.
    EXPECT_EQ(calls, "lost ?left ");
}

TEST_F(BattleScreenTest, AWinOfWhichTheModeTellsNothingShowsItsFighters) {
    // A lambda cannot call itself by name, so the recursion goes through a std::function.
    const std::function<int(const engine::Node&)> countHeads = [&](const engine::Node& node) {
        int heads = node.IsShown() && dynamic_cast<const CStarLvHead*>(&node) ? 1 : 0;
        for (const auto& child : node.Children()) heads += countHeads(*child);
        return heads;
    };
    // An empty function registers a mode without gains, and the three heroes' heads take their
    // place on the result.
    const RegisterBattleMode mode(kMapGeneral, [](SBattleMode&) {});
    ASSERT_TRUE(EnterStage());
    ASSERT_TRUE(WinWaves());
    EXPECT_EQ(countHeads(*engine::RunningScene()), 3);
}

// Whatever the player does, and whenever the connection is lost: the player gets out of every fight, and the next one
// runs.
TEST_F(BattleScreenTest, AStormOfTapsLeavesNothingBehind) {
    const auto anywhere = [] {
        const engine::Size screen = engine::ScreenSize();
        return engine::Vec2{static_cast<float>(qo_lib::qoRandom() % static_cast<int>(screen.width)),
                            static_cast<float>(qo_lib::qoRandom() % static_cast<int>(screen.height))};
    };
    // High enough for the double speed, so the random taps can switch that as well.
    GetUser()->data.level = 2;
    for (int fight = 0; fight < 6; ++fight) {
        SCOPED_TRACE(fight);
        // Once the first stage is won, the storm goes on in the second.
        ASSERT_TRUE(EnterStage(GetUser()->GetBattle().IsFinishSubBattle(kFirstStage) ? 2 : kFirstStage));
        // At most 200 seconds of game time; a fight that the taps cannot end by then fails at the
        // check for the hub.
        for (int step = 0; step < 1000 && FightMap(); ++step) {
            // In the third and sixth fight the connection breaks ten seconds after the start.
            if (fight % 3 == 2 && step == 50) servers.Drop(kRole);
            if (step % 4 == 0) {
                host.Drag(anywhere(), anywhere());
            } else {
                host.Tap(anywhere());
            }
            Pass(200);
        }
        ASSERT_TRUE(IsInHub());
        ExpectTimeRuns();
        ASSERT_TRUE(AwaitReconnect());
    }
}

// Replaces the table of enemies by a single row whose middle group is empty, between two groups
// that have enemies.
class BattleWithAGapTest : public BattleScreenTest {
protected:
    void SetUp() override {
        // Only the heading is kept from the real table, so the columns stay as the game expects
        // them. This has to happen before the base set-up, as the client is to run with the new
        // table.
        const std::string table = engine::ReadFile("meetenemy.csv").value_or("");
        WriteFile("meetenemy.csv",
                  table.substr(0, table.find('\n')) + "\n1,201,1,1,1,30,1,,,,,,,,,202;201,1;1,1;1,1;1,30;30,1;1,\n");
        BattleScreenTest::SetUp();
    }
};

TEST_F(BattleWithAGapTest, AGroupWithoutEnemiesIsNoWave) {
    ASSERT_TRUE(EnterStage());
    // Three groups, but the empty one is not counted, and after the first wave the fight goes
    // straight to the two enemies of the last.
    EXPECT_TRUE(Shows("1/2"));
    Fell(kEnemySide);
    ASSERT_TRUE(PassUntil(20, [] { return Shows("2/2"); }));
    EXPECT_EQ(CountLiving(kEnemySide), 2);
}

// Takes pictures of a fight on each screen size. The parameter is an index into kDesignSizes, and
// index 1 also runs in Chinese; both are chosen before the base set-up begins.
class BattlePictures : public BattleScreenTest, public testing::WithParamInterface<int> {
protected:
    void SetUp() override {
        UseScreen(kDesignSizes[GetParam()]);
        if (GetParam() == 1) UseChinese();
        BattleScreenTest::SetUp();
    }
};

TEST_P(BattlePictures, FightPauseAndResults) {
    ASSERT_TRUE(EnterStage());
    Pass(3500);
    // One hero gets far more fury than the others, so the picture shows heads in different states.
    ForEachFighter([](CGameNpc& npc, CDisplayNpc&) { npc.AddFury(IsOwn(npc) && npc.formationSlot == 1 ? 1000 : 400); });
    Pass(200);
    KeepPicture("fight");
    ASSERT_TRUE(TapFrame("button_15.png"));
    Frame();
    KeepPicture("fight-pause");
    ASSERT_TRUE(TapFrame("button_32.png"));
    Fell(kEnemySide);
    Pass(700);
    KeepPicture("fight-drops");
    ASSERT_TRUE(WinWaves());
    Pass(3000);
    // The window for the new level must wait until the player leaves the result, or it would cover
    // what was won.
    EXPECT_FALSE(Shows("BUTTON_OK"));
    KeepPicture("result-won");
    ASSERT_TRUE(TapText("END_BUTTON_LEAVE"));
    Pass(300);
    ASSERT_TRUE(TapText("BUTTON_OK") && IsInHub());  // the new level comes after what the fight has brought

    ASSERT_TRUE(EnterStage(2));
    Fell(kOwnSide);
    ASSERT_TRUE(PassUntil(10, IsResultShown));
    Pass(500);
    KeepPicture("result-lost");
}

// The end of the range is not included: the indices are 0, 1 and 2.
INSTANTIATE_TEST_SUITE_P(Sizes, BattlePictures, testing::Range(0, 3));

}  // namespace
