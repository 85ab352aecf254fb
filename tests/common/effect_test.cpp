/*
 * Plays skills and effects that each test writes as table rows, and checks the hits, notes and
 * attributes they leave. Begin takes the rows before a Fighter is made; Give and Cast then start
 * effects and skills, and Pass lets the time run in which effects tick, trigger and end. A
 * SkillWitness has to exist before the hits it should see. The brawl does the same with random
 * rows and checks that leaving the map takes back what they did.
 */
#include "tests/common/skill_fixture.h"

namespace {

using EffectTest = SkillTest;

TEST_F(EffectTest, LastsTicksAndIsTakenBack) {
    Begin({}, {"ID=1 LoadingTime=300 LoadingPeriod=100 BeforeLoadingTmpSelf=Empower(5) LoadingTarget=Hurt(3) "
               "m_pEffectAddAction=Note(1) m_pEffectEndAction=Note(2) m_pAddCondition=Health=100"});
    CGameNpc& npc = Fighter(0, 0);
    SkillWitness witness;
    CGameNpc& caster = Fighter(1, 0);
    // Both calls succeed but the effect doesn't stack: attack is up by 5, not 10, and the end runs
    // once. With a tick each 100 of its 300 ms it hurts three times.
    EXPECT_TRUE(Give(npc, 1, &caster) && Give(npc, 1, &caster));
    Pass(275);
    EXPECT_EQ(Attack(npc), 5);
    Pass(25);
    EXPECT_EQ(Attack(npc), 0);
    EXPECT_EQ(notes, (Numbers{1, 2}));
    ASSERT_EQ(witness.Values(), (Numbers{3, 3, 3}));
    EXPECT_EQ(witness.damages[0].GetReason(), kDamageByEffect);
    EXPECT_EQ(witness.lastSource, &caster);
    // The three ticks left 91 of 100 health, so the condition of effect 1 no longer holds; effect
    // 2 has no row.
    EXPECT_FALSE(Give(npc, 1) || Give(npc, 2));
}

TEST_F(EffectTest, OneOfATypeReplacesThoseThatAreNotHigher) {
    const std::string typed = " m_Type=5 m_bOverlayOnSameLevel=1 BeforeLoadingTmpSelf=Empower(1) ";
    Begin({}, {"ID=1 m_Level=1" + typed, "ID=2 m_Level=2 m_pEffectEndAction=Note(2)" + typed,
               "ID=3 m_Level=3 m_pEffectEndAction=Note(3)" + typed});
    CGameNpc& npc = Fighter(0, 0);
    CreatureEvents<uint32_t> removed(EVENT_SKILL_EFFECT_REMOVED);
    EXPECT_TRUE(Give(npc, 2));
    EXPECT_FALSE(Give(npc, 1));
    // 3 drives out 2, whose end runs, while the second 3 is accepted without ending the first:
    // there is no Note(3) and only one Empower.
    EXPECT_TRUE(Give(npc, 3) && Give(npc, 3));
    EXPECT_EQ(EffectIds(npc), Numbers{3});
    EXPECT_EQ(notes, Numbers{2});
    EXPECT_EQ(removed.heard, std::vector<uint32_t>{2});
    EXPECT_EQ(Attack(npc), 1);
}

TEST_F(EffectTest, TriggersRunAtTheNextTickUntilTheyAreUsedUp) {
    const std::string dodging = " m_Trigger_Total=1 ExecuteMissRate=1 m_pTrigger_SelfAttack=Note(9)";
    Begin({"ID=1 TargetType=2 ReleaseType=1 DamageType=1 DamagePhy=8"},
          {"ID=1 m_Trigger_Total=2 m_pTrigger_SelfAttack=Note(3) m_pTrigger_TargetBeAttack=Hurt(Suffered)",
           "ID=2" + dodging, "ID=3 m_bTrigger_CountMiss=1" + dodging});
    CGameNpc& npc = Fighter(0, 0);
    CGameNpc& foe = Fighter(1, 0);
    for (const uint32_t id : {1, 2, 3}) Give(npc, id);
    // npc attacks, then suffers 8. Its effect 1 uses up both triggers: one notes 3, the other
    // returns the 8, so foe has 100 - 8 - 8 = 84. Effects 2 and 3 miss by their rate of 1; the
    // miss uses up 3, which counts misses, but not 2.
    Cast(npc, 1, &foe);
    Cast(foe, 1, &npc);
    SkillWitness witness;
    Pass(25);
    EXPECT_EQ(notes, Numbers{3});
    EXPECT_EQ(foe.data.hp, 84);
    EXPECT_EQ(witness.Values(), Numbers{8});
    EXPECT_EQ(EffectIds(npc), Numbers{2});
}

TEST_F(EffectTest, EachRuleEndsItsOwn) {
    Begin({}, {"ID=1 m_bMoveDisappear=1", "ID=2 m_bAttackDisappear=1", "ID=3 m_bBeAttackDisappear=1", "ID=4 Special=7",
               "ID=5", "ID=6 m_bBattleEndDisapper=1", "ID=7 m_bDieDisappear=1", "ID=8"});
    CGameNpc& npc = Fighter(0, 0);
    CGameNpc& foe = Fighter(1, 0);
    // The ids stand in the order of the deeds below, so each deed must end just the first one that
    // is left. 5 ends with its giver foe, and no deed ends 8.
    for (uint32_t id = 1; id <= 8; ++id) Give(npc, id, id == 5 ? &foe : nullptr);
    const std::function<void()> deeds[] = {
        [&] { npc.Action().SetMoveBy(1); },
        [&] { npc.OnDoAttack(&foe); },
        [&] { npc.OnBeAttacked(&foe); },
        [&] { npc.Effects().RemoveSpecialEffects(7); },
        [&] { npc.Effects().RemoveEffectsByCreature(foe.GetObjId()); },
        [&] { npc.Effects().ClearBattleEffect(); },
        [&] { npc.Die(nullptr, 0); },
    };
    Numbers left = EffectIds(npc);
    for (const auto& deed : deeds) {
        deed();
        Pass(25);
        left.erase(left.begin());
        EXPECT_EQ(EffectIds(npc), left);
    }
}

TEST_F(EffectTest, ItsOwnStatementsMayRemoveAndReplaceIt) {
    const std::string ticking = " LoadingPeriod=10 BeforeLoadingTmpSelf=Empower(1) ";
    Begin({}, {"ID=1 LoadingSelf=Take(1);Take(2);Note(1) m_pEffectEndAction=Take(1)" + ticking,
               "ID=2 LoadingSelf=Note(2)" + ticking,
               "ID=3 m_Type=1 m_bOverlayOnSameLevel=1 LoadingSelf=Give(4);Note(3)" + ticking,
               "ID=4 m_Type=1 m_bOverlayOnSameLevel=1 LoadingSelf=Note(4)" + ticking,
               "ID=5 m_pEffectAddAction=Take(5)" + ticking});
    CGameNpc& npc = Fighter(0, 0);
    for (const uint32_t id : {1, 2, 3, 5}) Give(npc, id);
    // 1 takes itself and 2 away in the middle of its list, which still runs on to Note(1); 2 goes
    // before its first turn. 3 is replaced by the 4 that it gives and still notes 3. 5 removes
    // itself as it comes. The one Empower left is that of 4.
    Pass(25);
    EXPECT_EQ(notes, (Numbers{1, 3}));
    EXPECT_EQ(EffectIds(npc), Numbers{4});
    EXPECT_EQ(Attack(npc), 1);
}

TEST_F(EffectTest, OneThatStrikesAtOnceLeavesTheSkillItsRecords) {
    Begin({"ID=1 TargetType=2 ReleaseType=1 NoDamage=1 LaunchTarget=Hurt(1);Give(1);Hurt(3)"},
          {"ID=1 LoadingPeriods=0 LoadingTarget=Hurt(2)"});
    SkillWitness witness;
    Cast(Fighter(0, 0), 1, &Fighter(1, 0));
    // The effect's hit is reported while the skill's list still runs, hence 2 comes first; the
    // skill's own 1 and 3 must not get lost over it.
    EXPECT_EQ(witness.Values(), (Numbers{2, 1, 3}));
}

TEST_F(EffectTest, NothingOfThemFollowsTheirHolderOffTheMap) {
    Begin({},
          {"ID=1 BeforeLoadingTmpSelf=Empower(5);Stun m_pEffectEndAction=Give(2)", "ID=2 m_pEffectEndAction=Give(1)"});
    CGameNpc& npc = Fighter(0, 0);
    Give(npc, 1);
    // Each effect's end gives the other, so the removal must not let them back in.
    npc.LeaveMap();
    EXPECT_TRUE(EffectIds(npc).empty());
    EXPECT_EQ(Attack(npc), 0);
    EXPECT_TRUE(npc.HasState(kStateRelease));
}

TEST_F(EffectTest, TravelsOnTheWire) {
    Begin({}, {"ID=1 LoadingTime=1000 m_Trigger_Total=3", "ID=2", "ID=3"});
    CGameNpc& npc = Fighter(0, 0);
    CGameNpc& copy = Fighter(0, 0);
    npc.Effects().AddEffect(1, nullptr, 2, 0, 77, kDamageBySkill, false);
    Give(npc, 2);
    Give(copy, 3);
    Pass(400);
    qo_lib::QoPacket packet(64);
    packet.BeginWrite();
    // The packet is read in the order it is written: first effect 1 alone, then the whole
    // appearance, which replaces what copy had, so 3 is gone.
    npc.Effects().FindEffect(1)->Serialize(packet);
    EXPECT_EQ(packet.GetDataSize(), 15);
    npc.Effects().SerializeAppearance(packet);
    packet.BeginRead();
    EXPECT_TRUE(Operator().AddEffect(&copy, SkillSystem_Shared()->CreateEffectFromMemPacket(packet), kDamageBySkill));
    EXPECT_TRUE(copy.Effects().SerializeAppearance(packet));
    ASSERT_EQ(EffectIds(copy), (Numbers{1, 2}));
    EXPECT_EQ(copy.Effects().FindEffect(1)->GetParam(1), 77);
    EXPECT_FALSE(copy.Effects().SerializeAppearance(packet));
    // The time left travels too: 400 of the 1000 ms were over, so effect 1 is still there at 975
    // and ends 25 later.
    Pass(575);
    EXPECT_EQ(EffectIds(copy), (Numbers{1, 2}));
    Pass(25);
    EXPECT_EQ(EffectIds(copy), Numbers{2});
}

TEST_F(EffectTest, AnEffectThatIsRemovedCanBeGivenAgainAtOnce) {
    Begin({"ID=1 ReleaseType=1 LaunchSelf=RemoveEffect(1);AddEffect(1)"}, {"ID=1 LoadingTime=500"});
    CGameNpc& hero = Fighter(0, 100);
    for (int turn = 0; turn < 2; ++turn) {
        Cast(hero, 1);
        // The second cast comes at 400 and is checked at 800. An effect left over from the first
        // would have ended at 500, so this one is new.
        Pass(400);
        EXPECT_EQ(EffectIds(hero), Numbers{1});
    }
}

// Random tables, whose statements kill, banish, destroy, give and take wherever statements can be.
class BrawlTest : public SkillTest, public testing::WithParamInterface<int> {
protected:
    static int Draw(int count) { return qo_lib::qoRandom(count, 0); }
    static std::string Number(int lowest, int count) { return std::to_string(lowest + Draw(count)); }

    // A list that an effect's coming or going runs gives only later effects, or it might never end.
    static std::string Deed(int firstEffect) {
        const char* const rare[] = {"Slay", "Banish", "Erase"};
        if (Draw(12) == 0) return rare[Draw(3)];
        // Effect 8 passes 9 as firstEffect and draws from 9 to 12, which have no rows, so a chain
        // of giving ends there.
        if (Draw(2)) return "Give(" + Number(firstEffect, 4) + ")";
        return Draw(2) ? "Take(" + Number(1, 8) + ")" : "Hurt(" + Number(1, 9) + ")";
    }

    // Skills and effects share these columns. The draws come from one random sequence, so a new or
    // moved column changes what a seed gives from there on.
    static std::string Row(int id, int firstEffect, std::initializer_list<const char*> lists) {
        std::string row = "ID=" + std::to_string(id);
        for (const char* column : {"m_Type", "m_bOverlayOnSameLevel", "m_bDieDisappear", "m_bAttackDisappear",
                                   "m_bBeAttackDisappear", "Benefit", "DamageType", "ForbiddenTime"}) {
            row += std::string(" ") + column + "=" + Number(0, 2);
        }
        for (const char* column : {"TargetCount", "m_Trigger_Total"})
            row += std::string(" ") + column + "=" + Number(0, 4);
        for (const char* column : {"PreTime", "LoadingTime", "LoadingPeriod"}) {
            row += std::string(" ") + column + "=" + Number(20, 200);
        }
        row += " ReleaseType=" + Number(1, 3);
        if (firstEffect == 1 && Draw(3) == 0) row += " graph_MissileType=1 graph_MissileParam=900;2;a";
        for (const char* column : lists) {
            if (Draw(2)) row += std::string(" ") + column + "=" + Deed(firstEffect);
        }
        // The Empower values are powers of two, which makes a leftover in Attack easier to trace:
        // 10 hints at 2 and 8.
        return row + " TargetType=2 MaxRange=500 TargetRadius=200 DamagePhy=9 BeforeLoadingTmpSelf=Empower(1);Stun " +
               "LoadingTmpTarget=Empower(2) LaunchTmpSelf=Empower(4) LaunchTmpTarget=Empower(8)";
    }

    Numbers Fight();
};

SkillTest::Numbers BrawlTest::Fight() {
    // Seeds anew, so a fight doesn't depend on how many numbers were drawn before it.
    qo_lib::qoRandomSeed(GetParam());
    SkillWitness witness;
    std::vector<uint32_t> ids;
    for (int step = 0; step < 1500; ++step) {
        if (step % 25 == 0) ids.push_back(Fighter(step % 2, static_cast<float>(300 + Draw(200))).GetObjId());
        const std::vector<CGameCreature*> present = map->GetCreatures();
        if (const int count = static_cast<int>(present.size())) {
            CGameNpc& caster = *ObjectCast<CGameNpc>(present[Draw(count)]);
            const CGameCreature* target = present[Draw(count)];
            Cast(caster, 1 + Draw(5), target);
        }
        Pass(40, 40);
    }
    for (const uint32_t id : ids) {
        CGameNpc* npc = ObjectCast<CGameNpc>(World()->FindCreature(id));
        if (!npc) continue;
        // Leaving must take back attack, effects, states and the running skill. It also clears the
        // survivors off the map before the next fight.
        npc->LeaveMap();
        EXPECT_EQ(Attack(*npc), 0);
        EXPECT_EQ(EffectIds(*npc), Numbers());
        EXPECT_EQ(npc->State_ToShort(), 0xff);
        EXPECT_EQ(npc->Skills().GetUsingSkillId(), 0u);
    }
    return witness.Values();
}

TEST_P(BrawlTest, EverybodyLeavesAsHeCameAndOneSeedGivesOneFight) {
    qo_lib::qoRandomSeed(GetParam());
    Rows skills;
    Rows effects;
    for (int id = 1; id <= 8; ++id) {
        skills.push_back(
            Row(id, 1, {"BeforeLoadingSelf", "LoadingSelf", "LoadingTarget", "LaunchSelf", "LaunchTarget"}));
        effects.push_back(Row(id, id + 1,
                              {"BeforeLoadingSelf", "LoadingSelf", "LoadingTarget", "m_pEffectAddAction",
                               "m_pEffectEndAction", "m_pTrigger_SelfDie", "m_pTrigger_TargetBeAttack"}));
    }
    Begin(skills, effects);
    RunScript("function OnBeatenDown(_, _, id) return id == 1, 20 end");

    const Numbers damages = Fight();
    // The second fight runs in the same world with the same tables; a difference means that
    // something besides the seed plays a part.
    EXPECT_EQ(Fight(), damages);
}

INSTANTIATE_TEST_SUITE_P(Seeds, BrawlTest, testing::Values(1, 2, 3, 4, 5, 20));

}  // namespace
