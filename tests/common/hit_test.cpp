/*
 * Follows a hit from the cast to its consequences: what the OnHit and OnBeatenDown scripts are
 * asked, what the damage records say, and how the target reacts. Later tests do the same for
 * missiles, which fly while time passes and hit on their way or where they land. Most set up
 * skills as text with Begin, place fighters by side and position, and read the outcome from a
 * witness that collects the records or from the notes that effects leave.
 */
#include "tests/common/skill_fixture.h"

namespace {

using HitTest = SkillTest;
using MissileTest = SkillTest;

const std::string kBlow = " TargetType=2 ReleaseType=1 ";

TEST_F(HitTest, TheScriptGetsBothSidesValuesAndWhatImmunityLeaves) {
    Begin({"ID=1 DamageType=3 DamagePhy=100 DamageMagic=200" + kBlow},
          {"ID=1 m_Trigger_Total=9 m_pTrigger_SelfCritical=Note(6)",
           "ID=2 m_Trigger_Total=9 m_pTrigger_SelfBeCirtical=Note(7)"});
    RunScript("function OnHit(...) asked = table.concat({...}, ' ') return true, true, 4 end");
    RunScript("function OnBeatenDown(...) shaken = table.concat({...}, ' ') return false, 0 end");
    CGameNpc& npc = Fighter(0, 0);
    CGameNpc& foe = Fighter(1, 0);
    Give(npc, 1);
    Give(foe, 2);
    npc.data.level = 20;
    foe.data.level = 30;
    npc.Skills().FindSkill(1)->level = 5;
    for (int attr = kAttrPhyA; attr < kAttrCount; ++attr) {
        // Distinct values per attribute show which one reaches which argument. Life stealing stays
        // at 0, because it would add records of its own.
        npc.data.attrs[attr].SetBase(attr == kAttrSuckBloodRate ? 0 : attr);
        foe.data.attrs[attr].SetBase(attr * 10);
    }
    SkillWitness witness;
    foe.traits.magicImmuneRate = 10000;
    Cast(npc, 1, &foe);
    // The caster's attributes 7 and 8 are added to the skill's 100 and 200, which gives the 107
    // and 208.
    RunScript("assert(asked == '107 77 208 86 15 160 13 14 19 1 250 260', asked)");
    // Caster level 20, skill level 5 and skill id 1, then target level 30 and the damage of 4 that
    // OnHit answered.
    RunScript("assert(shaken == '20 5 1 30 4', shaken)");
    Pass(25);
    EXPECT_EQ(notes, (Numbers{6, 7}));
    // With magic alone immune the mixed skill still did 4. Now both kinds are immune, and the hit
    // is recorded with 0 and marked as immune.
    foe.traits.phyImmuneRate = 10000;
    Cast(npc, 1, &foe);
    ASSERT_EQ(witness.Values(), (Numbers{4, 0}));
    EXPECT_TRUE(witness.damages[0].Has(SDamageData::kCritical));
    EXPECT_TRUE(witness.damages[1].Has(SDamageData::kHit) && witness.damages[1].Has(SDamageData::kImmune));
}

TEST_F(HitTest, ShieldsMissesAndErrorsShowInTheRecords) {
    Begin({"ID=1 DamageType=1 DamagePhy=20" + kBlow});
    CGameNpc& npc = Fighter(0, 0);
    CGameNpc& foe = Fighter(1, 0);
    SkillWitness witness;
    foe.AddDmgPreReceive(15);
    Cast(npc, 1, &foe);
    foe.State_Set(kStateTakeDamage, false, false);
    Cast(npc, 1, &foe);
    RunScript("function OnHit() return false, false, -1 end");
    Cast(npc, 1, &foe);
    RunScript("function OnHit() error('broken') end");
    Cast(npc, 1, &foe);
    // Four casts leave two records. The first is 20 less the shield of 15, the other has no hit
    // flag, and the target's 95 hit points show that nothing but the first cost any.
    ASSERT_EQ(witness.Values(), (Numbers{5, 0}));
    EXPECT_TRUE(witness.damages[0].Has(SDamageData::kMuted));
    EXPECT_FALSE(witness.damages[1].Has(SDamageData::kHit));
    EXPECT_EQ(foe.data.hp, 95);
}

TEST_F(HitTest, LifeIsStolenAndAKillGivesFury) {
    Begin({"ID=1 DamageType=1 DamagePhy=500" + kBlow, "ID=2 DamageType=1 DamagePhy=500 TargetCount=2" + kBlow});
    CGameNpc& npc = Fighter(0, 0);
    npc.data[kAttrSuckBloodRate].SetBase(100);
    SkillWitness witness;
    for (const uint32_t id : {1, 2}) {
        CGameNpc& foe = Fighter(1, 0);
        foe.data.level = 2;
        Cast(npc, id, &foe);
    }
    // Stolen life is recorded as negative damage, ahead of the hit. The skill for one target gives
    // back half of 500, the one for two targets 15 percent, which is 75. The fury of 600 comes
    // from both kills together.
    EXPECT_EQ(witness.Values(), (Numbers{-250, 500, -75, 500}));
    EXPECT_EQ(npc.data.fury, 600);
}

TEST_F(HitTest, HeavyHitsFlinchAndTheScriptKnocksBack) {
    Begin({"ID=1 DamageType=1" + kBlow});
    CGameNpc& npc = Fighter(0, 500);
    // The caster stands at 500. A positive distance pushes the target away from him, so 400 goes
    // to 300, and 950 stops at the edge at 1000. A negative one pulls it to that distance from
    // him: with 30 it lands at 470 from the left and at 530 from the right. An end of 0 means no
    // slide.
    const struct {
        int damage;
        const char* answer;
        float from;
        EAction reaction;
        float to;
    } cases[] = {
        {29, "false, 0", 600, ACT_Clear, 0},        {31, "false, 0", 600, ACT_HitPos, 0},
        {1, "true, 100", 400, ACT_BeatenDown, 300}, {1, "true, 100", 950, ACT_BeatenDown, 1000},
        {1, "true, -30", 200, ACT_BeatenDown, 470}, {1, "true, -30", 800, ACT_BeatenDown, 530},
        {31, "error('broken')", 600, ACT_Clear, 0},
    };
    for (const auto& each : cases) {
        RunScript((std::string("function OnBeatenDown() return ") + each.answer + " end").c_str());
        CGameNpc& foe = Fighter(1, each.from);
        npc.data[kAttrPhyA].SetBase(each.damage);
        Cast(npc, 1, &foe);
        // The action is delivered by hand, so the reaction can be read without letting time pass.
        foe.Action().OnAction(npc.GetObjId());
        EXPECT_EQ(foe.Action().GetCurActionType(), each.reaction) << each.answer;
        const auto* slide = foe.Action().GetCurAction()->As<CActionBeatenDown>();
        EXPECT_EQ(slide ? slide->slideToX : 0, each.to);
    }
}

TEST_F(HitTest, AFlinchThatNeverBeganEndsNoStun) {
    Begin({}, {"ID=1 BeforeLoadingTmpSelf=Stun"});
    CGameNpc& npc = Fighter(0, 0);
    Give(npc, 1);
    // The flinch is queued behind the stun and marked as running without having begun. When it
    // ends it must not give back the release state, which the stun still holds.
    npc.Action().Set<CActionHitPos>();
    npc.Action().SetDoing();
    npc.Action().SetSetPos(10);
    Pass(100);
    EXPECT_FALSE(npc.HasState(kStateRelease));
}

TEST_F(MissileTest, AStraightOnePiercesAsManyAsItMayThenLingers) {
    Begin({"ID=1 ReleaseType=1 DamageType=1 DamagePhy=9 graph_MissileType=1 graph_MissileParam=200;2;arrow"});
    CGameNpc& npc = Fighter(1, 500);
    // The caster's side flies towards lower positions. Of the two sides, the foes at 450 and 440
    // lie on the path, the one at 300 is beyond the second hit, and 470 is a friend.
    const CGameNpc* others[] = {&Fighter(0, 300), &Fighter(0, 440), &Fighter(0, 450), &Fighter(1, 470)};
    SkillWitness witness;
    CreatureEvents<SFlyInstance*> ended(EVENT_FLY_END);
    Cast(npc, 1);
    // The bonus is a percentage: 200 becomes 300 per second, so the missile covers 30 in 100 and
    // stands at 470, then at 440.
    npc.Skills().FindFly(1)->speedBonus = 50;
    Pass(100, 100);
    EXPECT_EQ(npc.Skills().FindFly(1)->x, 470);
    Pass(100, 100);
    ASSERT_EQ(witness.damages.size(), 2u);
    // Both foes are reached in the same step, yet they are hit in the order of the path, the
    // nearer one first.
    EXPECT_EQ(witness.damages[0].creatureId, others[2]->GetObjId());
    EXPECT_EQ(witness.damages[1].creatureId, others[1]->GetObjId());
    EXPECT_EQ(witness.damages[1].GetFlyId(), 1);
    // Its two hits are used up, but the missile stays for more than 3000 before it is removed and
    // announced once.
    Pass(3100, 100);
    EXPECT_TRUE(npc.Skills().FindFly(1));
    Pass(100, 100);
    EXPECT_FALSE(npc.Skills().FindFly(1));
    EXPECT_EQ(ended.heard.size(), 1u);
}

TEST_F(MissileTest, ThoseForPointsLandThereOrRunOutOfTime) {
    Begin(
        {"ID=1 TargetType=1 ReleaseType=1 TargetCount=2 TargetRadius=5 LaunchTarget=Note(Health) "
         "graph_MissileType=2 graph_MissileParam=100;2;stone"});
    CGameNpc& npc = Fighter(0, 0);
    // Hit points equal the position, so the Health noted by the skill tells who was hit.
    for (const int x : {19, 20, 25, 30, 900}) Fighter(1, static_cast<float>(x)).data.hp = x;
    SGameTarget places = SGameTarget::At(25);
    places.AddPosition(900);
    places.AddPosition(19);
    Operator().UseSkill(&npc, npc.Skills().FindSkill(1), places, false);
    // At 100 per second the point at 900 is out of reach before the missile's time ends between
    // 5100 and 5125, so it never lands. Around 25 the radius of 5 covers 20, 25 and 30, but the
    // count of 2 leaves out the last.
    Pass(5100, 300);
    EXPECT_TRUE(npc.Skills().FindFly(2));
    Pass(25);
    EXPECT_FALSE(npc.Skills().FindFly(2));
    EXPECT_EQ(notes, (Numbers{20, 25}));
}

TEST_F(MissileTest, ItTravelsOnTheWireAndMayBeClearedByItsOwnHit) {
    Begin({"ID=1 ReleaseType=1 DamageType=1 DamagePhy=9 graph_MissileType=1 graph_MissileParam=200;1;arrow"});
    CGameNpc& npc = Fighter(0, 0);
    CGameNpc& foe = Fighter(1, 50);
    Cast(npc, 1);
    Pass(50);
    qo_lib::QoPacket packet(64);
    packet.BeginWrite();
    npc.Skills().FindFly(1)->Serialize(packet);
    const auto add = [&](uint8_t id, char skillId) {
        packet.BeginRead();
        // Overwrites the low byte of the skill id inside the written packet, so this offset
        // depends on the order in which SFlyInstance is serialized.
        packet.GetData()[16] = skillId;
        auto missile = std::make_unique<SFlyInstance>();
        EXPECT_TRUE(missile->Serialize(packet));
        missile->id = id;
        return npc.Skills().AddFly(std::move(missile));
    };
    // Refused are an id that is already in flight and a skill that the creature does not have.
    EXPECT_FALSE(add(1, 1) || add(2, 77));
    ASSERT_TRUE(add(2, 1));
    EXPECT_EQ(npc.Skills().FindFly(2)->startTime, npc.Skills().FindFly(1)->startTime);

    CreatureEvents<CGameCreature*> hurt(EVENT_CRE_RECVDAMAGE);
    // The missile is removed while its own hit is still being worked out, so the flight loop must
    // not touch it afterwards.
    hurt.react = [&](CGameCreature*, CGameCreature*) { npc.Skills().ClearFly(); };
    Pass(500);
    // Two missiles were on their way, and the first hit clears both: 100 - 9 = 91, where a second
    // hit would leave 82.
    EXPECT_EQ(foe.data.hp, 91);
}

}  // namespace
