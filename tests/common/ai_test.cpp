/*
 * Lets computer-led fighters act on a map and checks whom they choose, when they cast and when
 * they hold still. In the fight tests Begin comes first with the skill rows, then creatures are
 * placed and given a mind through SetAI, and Pass moves the clock so that decisions turn into
 * steps, blows and notes. Settings and scripts are written before the start that reads them. The
 * later tests turn to the manager that counts the minds, to its settings and log lines, and to the
 * script that hears of a monster's events.
 */
#include "common/battle/headless/display_stand_in.h"
#include "tests/common/fight_fixture.h"
#include "tests/qo_lib/log_capture.h"

namespace {

class AiTest : public FightTest {
protected:
    CGameNpc& Thinker(const char* kind, int side, float x) {
        CGameNpc& npc = Fighter(side, x);
        npc.SetAI(kind);
        return npc;
    }
    static std::string State(const CGameNpc& npc) { return npc.GetAI()->GetState().name; }
};

TEST_F(AiTest, BothKindsWalkUpToTheNearestFoeAndStrike) {
    Begin({kAttack});
    for (const char* kind : {"npc", "clever"}) {
        // Clears away the first kind's fight, so that the second starts from the same scene.
        map->RemoveAllCre();
        CGameNpc& npc = Thinker(kind, 0, 500);
        Fighter(0, 480);
        // This foe is the nearest but already dead. Of the living, the one at 200 is 300 away and
        // the one at 900 is 400 away, so the walk must go left and end a little short of 200 +
        // 100.
        Damage(Fighter(1, 520), 100);
        const CGameNpc& far = Fighter(1, 900);
        const CGameNpc& behind = Fighter(1, 200);
        Pass(4000);
        EXPECT_NEAR(npc.position.x, 295, 20) << kind;
        EXPECT_EQ(behind.data.hp, 70) << kind;
        EXPECT_EQ(far.data.hp, 100) << kind;
    }
}

TEST_F(AiTest, TheDecisionFollowsFromWhereTheTargetStands) {
    Begin({kAttack});
    CAIObject& ai = *Thinker("npc", 0, 500).GetAI();
    CGameNpc& foe = Fighter(1, 0);
    // The thinker stands at 500. With the foe 8 away it steps back to 515, on the far side from
    // the foe; 12 away it approaches to 10; exactly 100 away it strikes from where it stands; one
    // unit further it approaches to 90.
    const struct {
        float x;
        CAIObject::EDecision kind;
        float moveX;
        int keepDistance;
    } cases[] = {{492, CAIObject::kStepAway, 515, 0},
                 {488, CAIObject::kApproach, 0, 10},
                 {600, CAIObject::kNormalAttack, 0, 0},
                 {601, CAIObject::kApproach, 0, 90}};
    for (const auto& c : cases) {
        foe.SetPosition(c.x);
        ai.AttackMode(foe, false);
        const CAIObject::SDecision& made = ai.GetDecision();
        // Fields that a decision does not use are compared too. One mind serves all the rows, so
        // the 515 of the first must not linger in the second.
        EXPECT_EQ(std::tie(made.kind, made.moveX, made.keepDistance), std::tie(c.kind, c.moveX, c.keepDistance)) << c.x;
    }
}

TEST_F(AiTest, MoreThanASecondLiesBetweenTwoSkills) {
    Begin({"ID=1 ReleaseType=1 TargetType=2 TargetSubType=4 MaxRange=300 NoDamage=1 LaunchTarget=Note(1)"});
    Thinker("npc", 0, 100);
    Fighter(1, 300);
    Pass(400);
    EXPECT_EQ(notes.size(), 1u);
    // The checks at 400, 1400 and 1500 pin the second cast to the last 100 of that span.
    Pass(1000);
    EXPECT_EQ(notes.size(), 1u);
    Pass(100);
    EXPECT_EQ(notes.size(), 2u);
}

TEST_F(AiTest, ACleverOneWaitsOutThePoseOfItsNextSkill) {
    // PoseTime is longer than the pause between two skills seen in the test above, so here the
    // pose decides: one note by 2900 and the second by 3500.
    Begin(
        {"ID=1 ReleaseType=1 TargetType=2 TargetSubType=4 MaxRange=300 NoDamage=1 LaunchTarget=Note(1) PoseTime=3000"});
    Thinker("clever", 0, 100);
    Fighter(1, 300);
    Pass(2900);
    EXPECT_EQ(notes.size(), 1u);
    Pass(600);
    EXPECT_EQ(notes.size(), 2u);
}

TEST_F(AiTest, ItTurnsOnWhomItHatesMostAndWhenCharmedOnItsFriends) {
    Begin({kAttack});
    CGameNpc& npc = Thinker("npc", 0, 500);
    CGameNpc& ally = Fighter(0, 400);
    CGameNpc& near = Fighter(1, 550);
    CGameNpc& archer = Fighter(1, 900);
    // Nothing has hurt it yet, so distance decides: one foe is 50 away, the other 400.
    Pass(400);
    EXPECT_EQ(npc.GetCurrTar(), &near);
    // Five points of damage outweigh the distance, and the target changes at once, without any
    // time passing.
    Damage(npc, 5, &archer);
    EXPECT_EQ(npc.GetCurrTar(), &archer);
    // A dead foe has to leave the hate list, or it would stay the most hated and hold the target.
    Damage(archer, 100, &npc);
    EXPECT_FALSE(npc.FindInHateList(&archer));

    // With the count above zero, sides are seen the other way round: the scan picks the ally 100
    // away although an enemy stands 50 away.
    npc.charmCount = 1;
    EXPECT_EQ(npc.GetAI()->ScanTar(), &ally);
}

TEST_F(AiTest, ANewOneIsFrozenOnTheBattleClockUnlessItIsAttacked) {
    // The freeze is given in seconds: at 2800 the waiting one is still in its first state, and
    // three more steps of 200 bring the clock to 3400, past the 3 seconds.
    Configure("tickinterval = 200\nfreezetime = 3\n");
    Begin({kAttack});
    CGameNpc& waiting = Thinker("npc", 0, 100);
    CGameNpc& attacked = Thinker("npc", 0, 100);
    CGameNpc& foe = Fighter(1, 900);
    // The attack is reported without any damage, and that alone ends the freeze early.
    attacked.OnBeAttacked(&foe);
    EXPECT_EQ(attacked.GetAI()->GetFirstAtt(), &foe);
    Pass(2800);
    EXPECT_EQ(State(attacked), "Combat");
    EXPECT_EQ(State(waiting), "init");
    for (int i = 0; i < 3; ++i) rules.Step(200);
    EXPECT_EQ(State(waiting), "Patrol");
}

TEST_F(AiTest, OneWithoutAMindStandsStillButGoesWhereItIsSent) {
    Begin({kAttack, "ID=1 IsBig=1 ReleaseType=1"});
    CGameNpc& totem = Place(903, 0, 900);
    // The creature gets the null kind although another is asked for, so it idles with a foe 50
    // away.
    totem.SetAI("clever");
    EXPECT_EQ(totem.GetAI()->GetKind(), "null");
    const CGameNpc& foe = Fighter(1, 950);
    Pass(1000);
    EXPECT_EQ(State(totem), "Idle");

    // The goal of 5000 is not reached: the walk ends at 1000. It leads past the foe at 950, which
    // must stay unhurt.
    totem.GetAI()->SetUserMovePos(5000);
    Pass(200);
    EXPECT_FALSE(Cast(totem, 1)) << "no big skill on the way";
    Pass(1000);
    EXPECT_EQ(totem.position.x, 1000);
    EXPECT_EQ(foe.data.hp, 100);

    // SetAI stands for the start of another fight. The order to go to 0 must vanish with the mind
    // that held it, otherwise the totem would walk back from 1000.
    totem.GetAI()->SetUserMovePos(0);
    totem.SetAI("clever");
    Pass(1000);
    EXPECT_EQ(totem.position.x, 1000) << "an order ends with its fight";
}

TEST_F(AiTest, ACleverOnePrefersItsBigSkillWhenThatReachesAndIsWanted) {
    // The big skill reaches 200 and costs 1000 fury, which each case fills up first so that fury
    // never decides. Its cast leaves the notes 9 and 1, the other skill's cast leaves 2. At 200 it
    // is cast if wanted first, at 201 it is out of reach, and when it is pending on request it is
    // cast even at 800.
    Begin(
        {"ID=1 IsBig=1 ReleaseType=1 MaxRange=200 UseFury=1000 NoDamage=1 BeforeLoadingSelf=Note(9) LaunchSelf=Note(1)",
         "ID=2 ReleaseType=1 TargetType=2 TargetSubType=4 MaxRange=900 NoDamage=1 LaunchTarget=Note(2)"});
    CDisplayStandIn display(*map);
    const struct {
        float foeX;
        bool unasked, asked;
        Numbers cast;
    } cases[] = {
        {200, true, false, {9, 1}}, {201, true, false, {2}}, {200, false, false, {2}}, {800, false, true, {9, 1}}};
    for (const auto& c : cases) {
        map->RemoveAllCre();
        notes.clear();
        CGameNpc& npc = Thinker("clever", 0, 0);
        npc.AddFury(1000);
        npc.GetAI()->bigSkillFirst = c.unasked;
        npc.GetAI()->bigSkillPending = c.asked;
        Fighter(1, c.foeX);
        Pass(500);
        display.Tick();
        EXPECT_EQ(notes, c.cast) << c.foeX << c.unasked;
        // Whichever skill was chosen, none may be left waiting.
        EXPECT_EQ(npc.pendingSkillId, 0u);
    }
}

TEST_F(AiTest, AnAiMayBeDeletedWhileItOrAnotherThinks) {
    Begin({kAttack});
    CGameNpc& first = Thinker("clever", 0, 100);
    CGameNpc& second = Thinker("clever", 1, 150);
    CGameNpc& third = Thinker("clever", 1, 160);
    CreatureEvents<CGameCreature*> attacks(EVENT_CRE_ATTACK);
    // Runs in the middle of the first one's own blow: its mind is replaced while it is still
    // thinking, and another creature's mind is taken away in the same round.
    attacks.react = [&](CGameCreature* attacker, CGameCreature*) {
        if (attacker != &first) return;
        first.SetAI("boss");
        second.ClearAI();
    };
    Pass(300);
    // The second strikes before it loses its mind, so both attacks are heard. Left over are the
    // new mind of the first and the mind of the third.
    EXPECT_EQ(attacks.heard, (std::vector<CGameCreature*>{&second, &first}));
    EXPECT_EQ(AIMgr()->GetAICount(), 2u);
    CGameSystemHero::DestroyNpc(&third, true);
    EXPECT_EQ(AIMgr()->GetAICount(), 1u);
    third.SetAI("clever");  // by code that has not noticed
    Pass(25);
    // A mind given to a destroyed creature must be gone after the next tick, so the count stays at
    // the one that belongs to the first.
    EXPECT_EQ(AIMgr()->GetAICount(), 1u);
}

TEST_F(AiTest, WhatMakesNoSenseIsLogged) {
    Begin({kAttack});
    CAIObject& ai = *Thinker("npc", 0, 100).GetAI();
    // Has to exist before the two calls, since it collects what they log. Both report their
    // failure twice, by return value and by a log line.
    LogCapture log;
    EXPECT_FALSE(ai.OnMessage({SMsg::kBeDamaged, 2, {}}));
    EXPECT_FALSE(ai.GoState("UserMove"));
    const std::string text = log.Text();
    EXPECT_NE(text.find("[AI Error]Msg msg_bedamaged Format Error"), std::string::npos);
    EXPECT_NE(text.find("GoState Error: "), std::string::npos);
}

TEST_F(AiTest, TheSettingsHaveDefaultsButTheirSectionMustBeThere) {
    Begin({});
    qo_lib::QoIni config;
    CAIMgr unconfigured, configured;
    EXPECT_FALSE(unconfigured.Init(config));
    // Only the tick interval is set, so the freeze time must come from its default of 10000, while
    // a config without the section makes Init fail.
    config.LoadFile("+[ai]\ntickinterval = 200\n");
    EXPECT_TRUE(configured.Init(config));
    EXPECT_EQ(configured.GetFreezeTime(), 10000u);
    unconfigured.Exit();
    configured.Exit();
}

TEST_F(AiTest, ABrokenScriptFailsTheStart) {
    // The script has to be in place before Start, which loads it and must fail as a whole if it
    // does not parse.
    WriteFile("Lua/ai/gameai.lua", "function (");
    LogCapture log;
    EXPECT_FALSE(rules.Start());
    EXPECT_NE(log.Text().find("Load Script 'Lua/ai/gameai.lua' Error"), std::string::npos);
}

TEST_F(AiTest, AMonstersScriptHearsOfEachEventOnceAndAHerosOfNone) {
    // Note builds a handler that appends the event, the x of the creature it happened to and the
    // arguments. One comparison of the text at the end thus covers order, receiver and number of
    // calls.
    WriteFile("Lua/ai/gameai.lua", R"lua(
        heard = ""
        local function Note(event)
            return function(...)
                heard = heard .. ("%s@%d(%s)"):format(event, this:GetPosX(), table.concat({...}, ","))
            end
        end
        Monsters[902] = { OnCreate = Note("born"), OnFirstBeAttacked = Note("met"), OnHpLower = Note("low"),
                          OnDead = Note("dead") })lua");
    Begin({kAttack});
    CGameNpc& foe = *HeroSystem_Shared()->CreateNpc(900, 77);
    // The hero goes first and takes the same blows, so any event it passed on would stand at the
    // front of the text.
    for (const bool isHero : {true, false}) {
        CGameNpc& npc = Place(902, 1, 30);
        npc.heroMark = isHero;
        npc.SetAI("npc");
        npc.OnMessage("OnCreate", 1, 2, 3);
        // From 100 hp these leave 60, 45, 40, 10, 5 and 0. OnHpLower is heard at 45 and 10 but not
        // at 40 or 5, and being attacked six times gives a single OnFirstBeAttacked.
        for (const int damage : {40, 15, 5, 30, 5, 5}) {
            npc.OnBeAttacked(&foe);
            Damage(npc, damage, &foe);
        }
    }
    EXPECT_EQ(AIMgr()->GetScript()->Get("heard").ToText(), "born@30(1,2,3)met@30(77)low@30(45)low@30(10)dead@30(77,1)");
}

using SampleBossTest = RulesTest;

TEST_F(SampleBossTest, GrowsStrongerWhenItIsBadlyHurt) {
    CGameNpc& boss = *HeroSystem_Shared()->CreateNpc(301);
    boss.ResumeInitState(true);
    boss.SetAI("clever");
    boss.EnterMap(MapSystem_Shared()->CreateDefaultMap(), 0);
    const int32_t attack = boss.data.Value(kAttrPhyA);
    // Leaves exactly one hp, so the boss is as badly hurt as it can be and still alive to grow
    // stronger.
    int32_t damage = boss.data.hp - 1;
    boss.ReceiveDamage(damage, nullptr, 0);
    EXPECT_GT(boss.data.Value(kAttrPhyA), attack);
}

}  // namespace
