/*
 * Runs single formulas and checks what they do to hit points, the damage list and effects. Do and
 * Undo work with the shared content; EnterRelease adds a running skill to it, after which hits
 * count as that skill's. TakeRecord expects exactly one record and empties the list, so hits that
 * are checked one by one need a call of it after each. What effects do later shows only after
 * Pass.
 */
#include "common/battle/operator/release_controls.h"
#include "common/battle/operator/skill_operator.h"
#include "common/battle/skill/skill_system.h"
#include "tests/common/formula_test.h"
#include "tests/qo_lib/log_capture.h"

namespace {

class EffectFormulasTest : public FormulaTest {
protected:
    // From here on the formulas run as statements of the attack of "self".
    void EnterRelease() {
        ASSERT_TRUE(release.Init(kReleaseSkill, kAttack, nullptr, self, SGameTarget::Of(target), true));
        // The content keeps a pointer to the member, so formulas count as part of this release
        // until the content is changed.
        content.release = &release;
        self->Action().SetPlayPose("attack", true, 77);
    }

    static SDamageData TakeRecord() {
        DamageList& records = GameExpr()->DamageList();
        EXPECT_EQ(records.size(), 1u);
        // Copied before the list is cleared. With no record a default one is returned, so the test
        // goes on without reading past the end.
        const SDamageData record = records.empty() ? SDamageData() : records[0];
        records.clear();
        return record;
    }

    CReleaseAction release{std::make_unique<CReleaseCtrl_CltReal>(kReleaseSkill)};
};

TEST_F(EffectFormulasTest, HitsAndHealsLeaveTheirRecord) {
    // Each case starts at 50 hp. The value is positive for harm, negative for healing, and not cut
    // to what the hp could take: AddHp(80,1) ends at 100 but records -80, and AddHp(-500,1) under
    // SetHpKeep leaves 1 but records 500. AddDmgPreReceive(30) takes 30 of 40, so 10 are recorded
    // and 40 hp remain. The last case is cut to INT32_MAX; it has to stay last, as it kills the
    // target.
    const struct {
        const char* before;
        const char* formula;
        int32_t hp, value;
        uint32_t flags;
    } cases[] = {
        {"test", "AddHp(20)", 70, -20, 0},
        {"test", "AddHp(80,1)", 100, -80, SDamageData::kMuted},
        {"test", "AddHp(-20,0)", 50, 0, SDamageData::kImmune},
        {"AddPhyImmuneRate(10000)", "AddHp(-20,1)", 50, 0, SDamageData::kImmune},
        {"AddPhyImmuneRate(10000)", "AddHp(-20,2)", 30, 20, 0},
        {"AddMagicImmuneRate(10000)", "AddHp(-20,2)", 50, 0, SDamageData::kImmune},
        {"AddMagicImmuneRate(10000)", "AddHp(-20,3)", 30, 20, 0},
        {"AddDmgPreReceive(30)", "AddHp(-40,1)", 40, 10, SDamageData::kMuted},
        {"SetUnState(4)", "AddHp(-20,1)", 50, -1, SDamageData::kMuted},
        {"SetHpKeep", "AddHp(-500,1)", 1, 500, 0},
        {"test", "AddHp(-3000000000.0,1)", 0, INT32_MAX, 0},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(std::string(test.before) + ";" + test.formula);
        target->data.hp = 50;
        Do(test.before);
        Do(test.formula);
        // Takes the preparation back, or its immunity would also meet the cases below.
        Undo(test.before);
        const SDamageData record = TakeRecord();
        EXPECT_EQ(target->data.hp, test.hp);
        EXPECT_EQ(record.creatureId, target->GetObjId());
        EXPECT_EQ(record.value, test.value);
        EXPECT_EQ(record.flags, test.flags | SDamageData::kHit);
    }

    Do("AddHp(20)");  // it is dead by now
    EXPECT_EQ(target->data.hp, 0);
    EXPECT_FALSE(Evaluate("AddHp(-20)", SExprContent(self)));
    EXPECT_TRUE(GameExpr()->DamageList().empty());

    while (GameExpr()->AddDamage()) continue;
    // AddDamage has given nothing by now; the hit must still succeed and cost self 10 hp.
    EXPECT_TRUE(Evaluate("AddHp(-10,3)", SExprContent(self)));
    EXPECT_EQ(self->data.hp, 90);
}

TEST_F(EffectFormulasTest, WhatASkillAndItsEffectsDoComesFromTheCaster) {
    CreatureEvents<CGameCreature*> attackers(EVENT_CRE_RECVDAMAGE);
    Do("AddHp(-1,3)");
    TakeRecord();
    EnterRelease();
    Do("AddHp(-1,3)");
    const SDamageData record = TakeRecord();
    EXPECT_EQ(record.GetReason(), kDamageBySkill);
    EXPECT_EQ(record.GetActionId(), 77);

    Do("AddEffect(3,8)");
    Pass(100);
    // Two hits took 1 each and the effect takes 8: 100 - 1 - 1 - 8 = 90. The first came before the
    // release and has no attacker, the other two name self.
    EXPECT_EQ(target->data.hp, 90);
    EXPECT_EQ(attackers.heard, (std::vector<CGameCreature*>{nullptr, self, self}));
    ASSERT_TRUE(target->Effects().FindEffect(kCurse));
    EXPECT_EQ(target->Effects().FindEffect(kCurse)->casterId, self->GetObjId());
}

TEST_F(EffectFormulasTest, EffectsComeByChanceAndGoInThreeWays) {
    Do("AddEffect(2,0,0,0)");
    ExpectAnswers(content, {{"IsHaveEffectId(2)", false}});

    for (const std::string removal : {"RemoveEffect(2)", "RemoveSpecialEffects(7)", "AddEffect(2,0,0,0)"}) {
        Do("AddEffect(2,5,6)");
        content.effect = target->Effects().FindEffect(kCurse);
        ExpectAnswers(content, {{"IsHaveEffectId(2)", true},
                                {"IsSelfHaveEffectId(2)", false},
                                {"IsHaveEffectSpecial(7)", true},
                                {"IsHaveEffectSpecial(8)", false},
                                {"EffParam1", 5},
                                {"EffParam2", 6}});
        ExpectAnswers(SExprContent(target), {{"IsSelfHaveEffectId(2)", true}});
        // The removal below would leave this pointing to an effect that is gone.
        content.effect = nullptr;
        Undo(removal);
        Pass(25);
        EXPECT_TRUE(target->Effects().GetEffects().empty()) << removal;
    }
}

TEST_F(EffectFormulasTest, OnlyAnothersReleaseIsResisted) {
    ExpectAnswers(content, {{"AddEffectResist(101,0.5)", {}}, {"AddEffectResist(-1,0.5)", {}}});
    // Effect 2 is of kind 7. The 0.5 for 7 and the 0.5 for 100 add up to certainty, so the result
    // doesn't hang on chance.
    Do("AddEffectResist(7,0.5)");
    Do("AddEffectResist(100,0.5)");
    EnterRelease();
    Do("AddEffect(2)");
    Do("AddEffect(1)");  // of no kind
    const SDamageData record = TakeRecord();
    EXPECT_TRUE(record.Has(SDamageData::kResisted));
    EXPECT_EQ(record.GetActionId(), 77);
    ExpectAnswers(content, {{"IsHaveEffectId(2)", false}, {"IsHaveEffectId(1)", true}});

    Undo("AddEffectResist(7,0.5)");
    Undo("AddEffectResist(100,0.5)");
    EXPECT_EQ(target->Effects().GetResistChance(7), 0);

    // Now self is both caster and target: full resistance to kind 7 doesn't stop its own effect.
    content.target = self;
    Do("AddEffectResist(7,1)");
    Do("AddEffect(2)");
    EXPECT_TRUE(self->Effects().FindEffect(kCurse));
}

TEST_F(EffectFormulasTest, ATriggersValueIsKnownWhileItsListRuns) {
    Do("AddEffect(6)");
    // The trigger's list runs within the Pass and can read 33 there; afterwards EffTriggerParam is
    // 0 again.
    target->Effects().FireTrigger(kTriggerBeAttack, self->GetObjId(), 33);
    Pass(25);
    EXPECT_EQ(target->data.Value(kAttrLif), 33);
    ExpectAnswers(SExprContent(target), {{"EffTriggerParam", 0}});
}

TEST_F(EffectFormulasTest, AnEffectMayRemoveItselfButNotAddItself) {
    Do("AddEffect(4,0,2)");
    EXPECT_EQ(target->data.Value(kAttrDodge), 9);
    Pass(300, 300);
    EXPECT_TRUE(target->Effects().GetEffects().empty());
    EXPECT_EQ(target->data.Value(kAttrDodge), 0);
    EXPECT_EQ(target->data.Value(kAttrLif), 2);  // the rest of the list has run, once

    LogCapture log;
    Do("AddEffect(5)");
    Pass(100);
    EXPECT_NE(log.Text().find("Effect Add Error!(effect = 5)"), std::string::npos);
}

TEST_F(EffectFormulasTest, ASkillMayKillItsCaster) {
    ASSERT_TRUE(self->Skills().SetColorSkill(kColorBlue, kSacrifice));
    CreatureEvents ends(EVENT_SKILL_USE_END);
    ASSERT_TRUE(SkillSystem_Shared()->GetOperator()->StartRelease(*self, *self->Skills().FindSkill(kSacrifice), {}));
    Pass(200);
    EXPECT_TRUE(self->IsDead());
    EXPECT_EQ(self->data.hp, 0);
    EXPECT_EQ(self->data.Value(kAttrLif), 1);
    EXPECT_EQ(self->data.Value(kAttrDodge), 0);
    // Dying in the middle of its own skill must end the release once, not again when its time is
    // over.
    EXPECT_EQ(ends.heard.size(), 1u);
}

}  // namespace
