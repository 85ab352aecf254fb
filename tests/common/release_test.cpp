/*
 * Plays skills between test fighters and checks how a release runs, what ends it and whom it
 * picks. The tests load skills from text with Begin, place creatures with Fighter, start releases
 * with Cast and move the clock with Pass. Note effects append to the shared notes list, with a
 * negative number when a temporary effect is undone, so the list shows the order of the phases.
 * SkillWitness collects results and damages, and CreatureEvents records the events that creatures
 * raise.
 */
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "tests/common/skill_fixture.h"

namespace {

using ReleaseTest = SkillTest;
using TargetingTest = SkillTest;

TEST_F(ReleaseTest, AWindUpLeadsToTheStrikeAndItsCosts) {
    Begin(
        {"ID=1 TargetType=2 MaxRange=100 ReleaseType=2 PreTime=300 CDTime=5000 UseFury=40 DamageType=1 "
         "ForbiddenTime=100 LaunchTmpSelf=Note(1);Empower(7) LaunchTmpTarget=Note(2) LaunchSelf=Note(3) "
         "LaunchTarget=Note(4);Hurt(5)"});
    CGameNpc& npc = Fighter(0, 0);
    CGameNpc& foe = Fighter(1, 200);
    SkillWitness witness;
    npc.data.fury = 100;
    Cast(npc, 1, &foe);
    Pass(275);
    EXPECT_EQ(npc.Action().GetCurActionType(), ACT_PrePose);
    EXPECT_FALSE(npc.HasState(kStateRelease));
    EXPECT_TRUE(notes.empty());

    Pass(25);
    // The temporary effects 1 and 2 come before the lasting 3 and 4, and are taken back only once
    // the strike is done.
    EXPECT_EQ(notes, (Numbers{1, 2, 3, 4, -1, -2}));
    // Hurt(5) lands before the strike, whose 7 comes from Empower(7) while it is still in force.
    // Together they take 12 from 100 and leave 88.
    EXPECT_EQ(witness.Values(), (Numbers{5, 7}));
    EXPECT_EQ(foe.data.hp, 88);
    EXPECT_EQ(foe.data.fury, 60);
    EXPECT_EQ(npc.data.fury, 60);
    // The cooldown counts from the strike at 300 ms, not from the start of the wind-up.
    EXPECT_EQ(npc.Skills().GetCoolDown(1), GetLocalMSecond() + 5000);
    const auto* pose = npc.Action().GetCurAction()->As<CActionLaunch>();
    ASSERT_TRUE(pose);
    EXPECT_EQ(pose->results.at(0).targetId, foe.GetObjId());
    EXPECT_EQ(witness.damages[1].GetActionId(), pose->id);

    // ForbiddenTime=100 runs from the strike to 400 ms. The result is known by then, but moving
    // and releasing come back only with the next 25 ms.
    Pass(100);
    EXPECT_EQ(witness.results, Numbers{kResultCompleted});
    EXPECT_FALSE(npc.HasState(kStateMove));
    Pass(25);
    EXPECT_TRUE(npc.HasState(kStateMove) && npc.HasState(kStateRelease));
}

TEST_F(ReleaseTest, DutiesFallDueByPeriodOrByList) {
    Begin({"ID=1 ReleaseType=3 LoadingPeriod=500 LoadingTime=1500 BeforeLoadingTmpSelf=Note(1) LoadingSelf=Note(2)",
           "ID=2 ReleaseType=3 LoadingPeriods=100;300 LoadingSelf=Note(3)",
           "ID=3 ReleaseType=1 ExecuteMissRate=1 LaunchTmpSelf=Note(4) LaunchSelf=Note(4)", "ID=4"});
    CGameNpc& npc = Fighter(0, 0);
    SkillWitness witness;
    Cast(npc, 1);
    // Periods of 500 fall due at 500 and 1000, so a single pass of 1200 must run the duty twice.
    // The third falls at 1500 together with the end of LoadingTime, and still runs before the
    // temporary effect is undone.
    Pass(1200, 1200);
    EXPECT_EQ(notes, (Numbers{1, 2, 2}));
    Pass(300);
    Cast(npc, 2);
    Pass(250, 250);
    EXPECT_EQ(notes, (Numbers{1, 2, 2, 2, -1, 3}));
    // The list of skill 2 is used up at 300, but without a LoadingTime the channel goes on. It is
    // the cast of skill 3 that cancels it.
    Pass(9000, 250);
    Cast(npc, 3);
    Cast(npc, 4);
    Pass(25);
    // Skill 3 misses for certain, so neither its temporary nor its lasting Note(4) runs, though it
    // counts as completed. Skill 4 has no ReleaseType and ends with kResultNone.
    EXPECT_EQ(notes, (Numbers{1, 2, 2, 2, -1, 3, 3}));
    EXPECT_EQ(witness.results, (Numbers{kResultCompleted, kResultCancelled, kResultCompleted, kResultNone}));
    EXPECT_TRUE(npc.HasState(kStateRelease));
}

TEST_F(ReleaseTest, WhateverEndsAChannelTakesItsBonusBackAndIsReportedOnce) {
    Begin({"ID=1 TargetType=2 ReleaseType=3 BeforeLoadingTmpSelf=Empower(5)", "ID=2 TargetType=2 ReleaseType=1"});
    using Deed = void (*)(CGameNpc&, CGameNpc&);
    // The result depends on the cause: the caster's own move or departure cancels, a blow or his
    // death interrupts. A target that dies completes the channel, while one that is destroyed
    // interrupts it.
    const std::pair<Deed, int> cases[] = {
        {[](CGameNpc& npc, CGameNpc&) { npc.Die(nullptr, 0); }, kResultInterrupted},
        {[](CGameNpc& npc, CGameNpc&) { npc.Action().SetMoveBy(1); }, kResultCancelled},
        {[](CGameNpc& npc, CGameNpc&) { npc.LeaveMap(); }, kResultCancelled},
        {[](CGameNpc& npc, CGameNpc& foe) { npc.OnBeAttacked(&foe); }, kResultInterrupted},
        {[](CGameNpc& npc, CGameNpc&) { npc.Action().Set<CActionHitPos>(), npc.Action().SetDoing(); },
         kResultInterrupted},
        {[](CGameNpc&, CGameNpc& foe) { foe.Die(nullptr, 0); }, kResultCompleted},
        {[](CGameNpc&, CGameNpc& foe) { World()->DestroyObject(&foe, true); }, kResultInterrupted},
    };
    for (const auto& [deed, result] : cases) {
        CGameNpc& npc = Fighter(0, 0);
        CGameNpc& foe = Fighter(1, 50);
        SkillWitness witness;
        Cast(npc, 1, &foe);
        Pass(50);
        EXPECT_EQ(Attack(npc), 5);
        deed(npc, foe);
        Pass(400);
        EXPECT_EQ(Attack(npc), 0);
        // One entry means one report, even though time went on for 400 ms after the channel had
        // ended.
        EXPECT_EQ(witness.results, Numbers{result});
        EXPECT_TRUE(npc.HasState(kStateRelease) && npc.HasState(kStateMove));
        EXPECT_NE(npc.Action().GetCurActionType(), ACT_Lead);
    }
}

TEST_F(ReleaseTest, AHitSetsAWindUpBackAndAFledTargetEndsIt) {
    Begin({"ID=1 TargetType=2 ReleaseType=2 PreTime=400", "ID=2 ReleaseType=2 PreTime=400 pBreakMissExpr=1"});
    CGameNpc& npc = Fighter(0, 0);
    CGameNpc& foe = Fighter(1, 101);
    SkillWitness witness;
    Cast(npc, 1, &foe);
    Cast(foe, 2);
    Pass(300);
    npc.OnBeAttacked(&foe);
    foe.OnBeAttacked(&npc);
    // The hit throws the wind-up from 300 of 400 back to 100, which is 0.25. It now needs 300
    // more, while the foe, whose pBreakMissExpr=1 spares it the setback, needs only 100 and
    // finishes first.
    EXPECT_EQ(npc.Skills().GetReleaseAction()->GetProgressRate(), 0.25f);
    Pass(325);
    // The foe never moves: at 101 without a MaxRange it counts as fled when the wind-up ends,
    // whereas the first test strikes at 200 with MaxRange=100.
    EXPECT_EQ(witness.results, (Numbers{kResultCompleted, kResultInterrupted}));
}

TEST_F(ReleaseTest, AFriendlyOneIsNoAttack) {
    const std::string aimed = " TargetType=2 ReleaseType=1 NoDamage=1 LaunchTarget=Note(1) Benefit=";
    Begin({"ID=1" + aimed + std::to_string(kBenefitFriendly), "ID=2" + aimed + std::to_string(kBenefitHostile)});
    CreatureEvents<CGameCreature*> attacks(EVENT_CRE_ATTACK);
    CGameNpc& foe = Fighter(1, 0);
    Cast(Fighter(0, 0), 1, &Fighter(0, 0));
    Cast(Fighter(0, 0), 2, &foe);
    EXPECT_EQ(notes, (Numbers{1, 1}));
    // Both skills reach their target and neither does damage, so Benefit alone decides whether the
    // attack event is raised.
    EXPECT_EQ(attacks.heard, std::vector<CGameCreature*>{&foe});
}

TEST_F(ReleaseTest, ASkillMayKillItsCaster) {
    Begin(
        {"ID=1 TargetType=2 ReleaseType=1 DamageType=1 DamagePhy=9 LaunchTmpSelf=Empower(3) LaunchSelf=Slay "
         "LaunchTarget=Hurt(20)",
         "ID=2 ReleaseType=3 LoadingPeriod=10 BeforeLoadingTmpSelf=Empower(3) LoadingSelf=Note(1);Slay",
         "ID=3 ReleaseType=3 BeforeLoadingTmpSelf=Slay;Empower(3)"});
    CGameNpc& foe = Fighter(1, 0);
    for (const uint32_t id : {1, 2, 3}) {
        CGameNpc& npc = Fighter(0, 0);
        SkillWitness witness;
        Cast(npc, id, &foe);
        Pass(100, 50);
        EXPECT_EQ(witness.results, Numbers{kResultInterrupted});
        EXPECT_EQ(Attack(npc), 0);
    }
    // Of the three casts only Hurt(20) of skill 1 reaches the foe. It still lands after Slay, but
    // the strike of 9 does not follow from a dead caster.
    EXPECT_EQ(foe.data.hp, 80);
    // Skill 2 owes a duty every 10 ms, yet the first one kills the caster and no further duty may
    // run.
    EXPECT_EQ(notes, Numbers{1});
    // A release cut short by its caster's death must not stay behind as the current one.
    EXPECT_FALSE(CReleaseAction::s_pGameCurrentReleaseAction);
}

TEST_F(ReleaseTest, ATargetThatLeavesDuringTheStrikeIsSkipped) {
    Begin({"ID=1 ReleaseType=1 TargetCount=3 TargetRadius=99 DamageType=1 DamagePhy=9 LaunchTmpTarget=Empower(1)"});
    CGameNpc& npc = Fighter(0, 0);
    CGameNpc* foes[] = {&Fighter(1, 10), &Fighter(1, 20), &Fighter(1, 30)};
    CreatureEvents<CGameCreature*> hurt(EVENT_CRE_RECVDAMAGE);
    // The first damage removes the two other foes in the middle of the strike, one destroyed and
    // one merely off the map. The release must look its targets up again rather than rely on those
    // it picked.
    hurt.react = [&](CGameCreature*, CGameCreature*) {
        World()->DestroyObject(foes[1], true);
        foes[2]->LeaveMap();
    };
    Cast(npc, 1);
    EXPECT_EQ(hurt.heard.size(), 1u);
    // This foe got Empower(1) before it left, and loses it again although it is no longer on the
    // map.
    EXPECT_EQ(Attack(*foes[2]), 0);
}

TEST_F(ReleaseTest, ABigSkillWaitsForTheDisplayAndThenSkipsItsWindUp) {
    Begin({"ID=1 IsBig=1 ReleaseType=2 PreTime=500 LaunchSelf=Note(1)", "ID=2 ReleaseType=3"});
    CGameNpc& npc = Fighter(0, 0);
    CreatureEvents<CSkillInstance*> asked(EVENT_USE_BIG_SKILL);
    Cast(npc, 2);
    // The second cast is accepted but raises no second request. The running channel of skill 2 is
    // ended at once, while the big skill is not yet in use.
    EXPECT_TRUE(Cast(npc, 1) && Cast(npc, 1));
    EXPECT_EQ(asked.heard.size(), 1u);
    EXPECT_EQ(npc.Skills().GetUsingSkillId(), 0u);
    // Leaving the map drops the waiting request, so the next cast has to ask anew.
    npc.LeaveMap();
    npc.EnterMap(map, 0);
    Cast(npc, 1);
    ASSERT_EQ(asked.heard.size(), 2u);
    // The launch note comes without any Pass, which shows that PreTime=500 is not waited for.
    Operator().StartRelease(npc, *asked.heard[1], {});
    EXPECT_EQ(notes, Numbers{1});
}

TEST_F(ReleaseTest, InAServersFightAPhaseWaitsForBothClocksAndChangesNothing) {
    // On this map ReleaseTypePvP replaces ReleaseType. With type 1 the skill would be over at once
    // and there would be no phase to wait for.
    Begin({"ID=1 ReleaseType=1 ReleaseTypePvP=2 PreTime=100 LaunchSelf=Note(1)"}, {"ID=1 BeforeLoadingSelf=Note(2)"});
    map->type = kMapOrvikArena;
    CGameUser* user = World()->CreateUser();
    SetUser(user);
    CGameNpc& hero = Fighter(0, 0);
    ASSERT_TRUE(user->GetHeroes()._AddHero(&hero));
    user->SetServerFightHero(&hero);
    CreatureEvents<uint32_t> reports(EVENT_SKILL_USE_REPORT);

    Cast(hero, 1);
    Pass(200);
    EXPECT_TRUE(hero.Skills().GetRunningRelease());
    // Here the hero's own 100 ms are long over and only the permission is lacking. In the second
    // cast it comes early, and the release still runs its full 100 ms.
    Operator().AllowNextPhase(kReleaseSkill);
    EXPECT_FALSE(hero.Skills().GetRunningRelease());
    Cast(hero, 1);
    Operator().AllowNextPhase(kReleaseSkill);
    Pass(75);
    EXPECT_TRUE(hero.Skills().GetRunningRelease());
    Pass(25);
    EXPECT_FALSE(hero.Skills().GetRunningRelease());

    Give(hero, 1);
    hero.Effects().FindEffect(1)->remainingTime = 60;
    Pass(50);
    // An effect's time runs down from 60 to 10 as usual, although neither it nor the skill may
    // write a note here.
    EXPECT_EQ(hero.Effects().FindEffect(1)->remainingTime, 10u);
    EXPECT_EQ(reports.heard, (std::vector<uint32_t>{1, 1}));
    EXPECT_TRUE(notes.empty());
}

TEST_F(TargetingTest, FiltersSortsAndCuts) {
    const std::string common = " ReleaseType=1 TargetRadius=100 LaunchTarget=Note(Health)";
    Begin({"ID=1 TargetCount=3 TargetSubType=2" + common, "ID=2 TargetCount=2 TargetSubType=3 bDir=1" + common,
           "ID=3 TargetCount=9 Benefit=1" + common,
           "ID=4 TargetCount=2 TargetSubType=4 TargetCondition=Health>30" + common,
           "ID=5 TargetCount=1 TargetSubType=1" + common});
    CGameNpc& npc = Fighter(0, 500);
    Fighter(0, 510).data.hp = 77;
    const int foes[][2] = {{400, 90}, {520, 21}, {490, 50}, {600, 20}, {550, 95}, {601, 1}};
    for (const auto& [x, hp] : foes) Fighter(1, static_cast<float>(x)).data.hp = hp;

    // Around 500 with radius 100, the foe at 600 counts and the one at 601 does not. The rows are
    // the three weakest, the two farthest ahead, the caster's own side with himself, the two
    // nearest with Health above 30, and the strongest.
    const Numbers expected[] = {{20, 21, 50}, {20, 95}, {100, 77}, {50, 95}, {95}};
    for (uint32_t id = 1; id <= 5; ++id) {
        notes.clear();
        Cast(npc, id);
        EXPECT_EQ(notes, expected[id - 1]) << id;
    }
    notes.clear();
    // A charmed caster takes his own side for the enemy, but not himself: his 100 is missing and
    // only the ally's 77 is noted.
    npc.charmCount = 1;
    Cast(npc, 1);
    EXPECT_EQ(notes, Numbers{77});
}

TEST_F(TargetingTest, KnowsCorpsesRelativesAndPlaces) {
    Begin({"ID=1 TargetType=3 Benefit=1", "ID=2 TargetType=4 Benefit=1", "ID=3 TargetType=5 Benefit=1",
           "ID=4 TargetType=1 MaxRange=50"});
    CGameNpc& npc = Fighter(0, 0);
    CGameNpc& ally = Fighter(0, 0);
    const auto usable = [&](uint32_t id, const SGameTarget& aim) { return npc.Skills().CheckUseSkill(id, aim, 0, 0); };
    EXPECT_FALSE(usable(1, SGameTarget::Of(&ally)) || usable(2, {}) || usable(3, {}));
    npc.creatorId = ally.GetObjId();
    npc.children.insert(ally.GetObjId());
    EXPECT_TRUE(usable(2, {}) && usable(3, {}));
    ally.Die(nullptr, 0);
    EXPECT_TRUE(usable(1, SGameTarget::Of(&ally)));
    EXPECT_FALSE(usable(2, {}));

    SGameTarget places = SGameTarget::At(51);
    EXPECT_FALSE(usable(4, places));
    places.AddPosition(-50);
    // The count claims more places than were added, yet the target takes only 13 bytes and reads
    // back usable, so the false count does not reach the reader.
    places.positionCount = 7;
    qo_lib::QoPacket packet(64);
    packet.BeginWrite();
    places.Serialize(packet);
    SGameTarget::Of(&ally).Serialize(packet);
    EXPECT_EQ(packet.GetDataSize(), 13 + 5);
    packet.BeginRead();
    SGameTarget read;
    // The place at -50 lies exactly on MaxRange=50 and makes the target usable, though 51 alone
    // was too far.
    EXPECT_TRUE(read.Serialize(packet) && usable(4, read));
    EXPECT_TRUE(read.Serialize(packet) && read.GetCreature() == &ally);
}

}  // namespace
