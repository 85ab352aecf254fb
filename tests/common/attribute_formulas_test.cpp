/*
 * Evaluates attribute, query and skill-bonus formulas on a target and a second creature, self. Do
 * applies a formula, Undo takes it back, and ExpectAnswers compares queries with expected values,
 * using whatever skill, item or creature the content holds at that moment. The tests that change
 * something also look at the neighbouring fields, and those that ask give the fields distinct
 * values, so a formula tied to the wrong field or creature is noticed.
 */
#include "common/model/item/item.h"
#include "common/model/item/item_tables.h"
#include "tests/common/formula_test.h"

namespace {

using AttributeFormulasTest = FormulaTest;

TEST_F(AttributeFormulasTest, EachAttributeIsRaisedAloneAndTakenBack) {
    // For these the second argument is a percentage of the base: 200 + 30 + 50% of 200 = 330,
    // whereas a rate on the raised sum would give 345. The others ignore it and reach 230.
    const std::set<int> withRate = {kAttrMaxHp, kAttrPhyA, kAttrMagicA, kAttrPhyD, kAttrMagicD, kAttrHit, kAttrDodge};
    CreatureEvents shown(EV_CreShowAttribChanged);
    for (SAttrValue& attr : target->data.attrs) attr.SetBase(200);

    for (int raised = 0; raised < kAttrCount; ++raised) {
        if (raised == kAttrOrvik || raised == kAttrOrvikA || raised == kAttrOrvikD) continue;
        const std::string formula = std::string("Add") + GetAttrName(static_cast<EAttr>(raised)) + "(30,50)";
        Do(formula);
        // Goes through all attributes after each formula, since a raise that spills over into
        // another one would otherwise pass.
        for (int attr = 0; attr < kAttrCount; ++attr) {
            EXPECT_EQ(target->data.attrs[attr].GetValue(), attr != raised         ? 200
                                                           : withRate.count(attr) ? 330
                                                                                  : 230)
                << formula;
        }
        // A higher maximum does not heal: hp stays at 100 even when kAttrMaxHp is raised.
        EXPECT_EQ(target->data.hp, 100);
        Undo(formula);
        EXPECT_EQ(target->data.attrs[raised].GetValue(), 200) << formula;
    }
    // Over the whole loop just two of the raises are announced, each once on the way up and once
    // on the way down.
    EXPECT_EQ(shown.heard, (std::vector{2, 2, 4, 4}));
}

TEST_F(AttributeFormulasTest, EachQueryReadsItsOwnCreatureAndValue) {
    for (int attr = 0; attr < kAttrCount; ++attr) {
        // The hundreds tell the creature and the rest tells the attribute, so a swap of either
        // gives a wrong number: GetStr must answer 100 + kAttrStr and GetSelfStr 200 + kAttrStr.
        target->data.attrs[attr].SetBase(100 + attr);
        self->data.attrs[attr].SetBase(200 + attr);
    }
    target->data.hp = 41, target->data.fury = 42, target->data.level = 43;
    self->data.hp = 51, self->data.starLevel = 52, self->data.colorLevel = 53;
    self->Skills().FindSkill(kChannel)->level = 6;
    // SkillLevel answers for the skill in the content, so it has to be set before the queries run.
    content.skill = self->Skills().FindSkill(kChannel);

    ExpectAnswers(content, {{"GetStr", 100 + kAttrStr},
                            {"GetDex", 100 + kAttrDex},
                            {"GetWit", 100 + kAttrWit},
                            {"GetLucky", 100 + kAttrLucky},
                            {"GetMaxHp", 100 + kAttrMaxHp},
                            {"GetPhyD", 100 + kAttrPhyD},
                            {"GetMagicD", 100 + kAttrMagicD},
                            {"GetPhyChit", 100 + kAttrPhyChit},
                            {"GetMagicChit", 100 + kAttrMagicChit},
                            {"GetChitRate", 100 + kAttrChitRate},
                            {"GetMoveSpeed", 100 + kAttrMoveSpeed},
                            {"GetSelfStr", 200 + kAttrStr},
                            {"GetSelfDex", 200 + kAttrDex},
                            {"GetSelfWit", 200 + kAttrWit},
                            {"GetSelfLucky", 200 + kAttrLucky},
                            {"GetSelfMaxHp", 200 + kAttrMaxHp},
                            {"GetPhyDmg", 200 + kAttrPhyA},
                            {"GetMagicDmg", 200 + kAttrMagicA}});
    ExpectAnswers(content, {{"GetHp", 41},
                            {"GetFury", 42},
                            {"HeroLevel", 43},
                            {"GetSelfHp", 51},
                            {"GetStarLevel", 52},
                            {"GetColorLevel", 53},
                            {"Level", 0},
                            {"Sex", 2},
                            {"IsDead", false},
                            {"IsCreateNpc", false},
                            {"SkillLevel", 6},
                            {"GetSkillLevel(2)", 6},
                            {"GetSkillLevel(0)", 0}});

    // A fixed level goes before the creature's own: HeroLevel turns from 43 to 9, and it still
    // answers after the death below.
    target->data.fixedLevel = 9;
    target->creatorId = self->GetObjId();
    target->Die(nullptr, 0);
    ExpectAnswers(content, {{"HeroLevel", 9}, {"IsDead", true}, {"IsCreateNpc", true}});

    // A content made from a user alone answers Level, which was 0 for the creature. Questions
    // about a creature then give 0 or false instead of failing.
    CGameUser* user = World()->CreateUser();
    user->data.level = 12;
    ExpectAnswers(SExprContent(user), {{"Level", 12}, {"HeroLevel", 0}, {"IsCreateNpc", false}});
}

TEST_F(AttributeFormulasTest, AnItemsLevelIsItsSmithingLevelOrItsRows) {
    CItemBaseClass row;
    row.itemLevel = 2;
    // The level is sought in steps: a bare item gives 0, its row gives 2, and an equipment level
    // of 3 goes before the row.
    CItemInstance item;
    content.item = &item;
    ExpectAnswers(content, {{"ItemEnchantLevel", 0}});
    item.itemClass = &row;
    ExpectAnswers(content, {{"ItemEnchantLevel", 2}});
    item.equip.emplace().level = 3;
    ExpectAnswers(content, {{"ItemEnchantLevel", 3}});
}

TEST_F(AttributeFormulasTest, EachSkillBonusIsRaisedAloneAndTakenBack) {
    // The caller names the field that should change, as a pointer to member, and the amount
    // expected there; the helper then proves that nothing else changed.
    const auto check = [&](const std::string& formula, uint32_t skillId, auto field, auto amount) {
        SCOPED_TRACE(formula);
        // Made anew for each formula, so that it hears exactly two updates: one for applying and
        // one for taking back.
        CreatureEvents<uint32_t> updates(EVENT_SKILL_ULTRA_UPDATE);
        Do(formula);
        const SReleaseUltra* bonus = target->Skills().FindSkillUltra(skillId);
        ASSERT_TRUE(bonus);
        SReleaseUltra others = *bonus;
        // Reads the amount and clears it in a copy. If the copy is then empty, no other bonus was
        // touched.
        EXPECT_EQ(std::exchange(others.*field, 0), amount);
        EXPECT_TRUE(others.IsEmpty());
        Undo(formula);
        // The entry is still looked at through the same pointer: taking a bonus back resets its
        // values but does not remove the entry.
        EXPECT_TRUE(bonus->IsEmpty());
        EXPECT_EQ(updates.heard, std::vector(2, skillId));
    };
    check("SkillAddCdTime(77,-500)", 77, &SReleaseUltra::cdTime, -500);
    check("SkillAddPreTime(77,5)", 77, &SReleaseUltra::preTime, 5);
    check("SkillAddLoadingTime(77,5)", 77, &SReleaseUltra::loadingTime, 5);
    check("SkillAddLoadingPeriod(77,5)", 77, &SReleaseUltra::loadingPeriod, 5);
    // The field wraps at 16 bits: 70000 - 65536 = 4464. Taking it back has to wrap the same way to
    // arrive at zero.
    check("SkillAddUseFury(77,70000)", 77, &SReleaseUltra::useFury, 4464);
    check("SkillAddMaxCount(77,5)", 77, &SReleaseUltra::targetCount, 5);
    check("SkillAddMaxRange(77,5)", 77, &SReleaseUltra::maxRange, 5);
    check("SkillAddTargetRadius(77,5)", 77, &SReleaseUltra::targetRadius, 5);
    // The fraction is dropped, not rounded: 5.9 counts as 5.
    check("SkillAddDamagePhy(77,5.9)", 77, &SReleaseUltra::damagePhy, 5);
    check("SkillAddDamageMagic(77,5)", 77, &SReleaseUltra::damageMagic, 5);
    check("SkillAddMissRate(77,0.25)", 77, &SReleaseUltra::missRate, 0.25f);
    check("SkillAddBreakMissRate(77,0.5)", 77, &SReleaseUltra::breakMissRate, 0.5f);
    // Names no skill id, so the bonus must land on the creature's base skill.
    check("BaseSkillAddCdTime(-200)", kAttack, &SReleaseUltra::cdTime, -200);

    // With the skills cleared there is no base skill to find, and the formula has to fail instead
    // of making an entry.
    target->Skills().ClearSkill();
    EXPECT_FALSE(Evaluate("BaseSkillAddCdTime(-200)", content));
}

}  // namespace
