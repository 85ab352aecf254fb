#pragma once

#include <optional>

#include "common/battle/skill/effect.h"
#include "common/battle/skill/skill_container.h"
#include "common/expr/game_expression.h"
#include "common/model/user/user.h"
#include "tests/common/creature_test.h"

// Null when the formula fails. One that does not parse fails the test.
inline const qo_lib::ExprValue* Evaluate(const std::string& text, const SExprContent& content, bool reverse = false) {
    qo_lib::QoExpr* formula = GameExpr()->Analyse(text.c_str());
    EXPECT_TRUE(formula) << text;
    return GameExpr()->ExecuteExpr(formula, content, reverse);
}

struct FormulaCase {
    const char* formula;
    std::optional<float> answer;  // none for a failure
};

inline void ExpectAnswers(const SExprContent& content, std::initializer_list<FormulaCase> cases) {
    for (const auto& [formula, answer] : cases) {
        const qo_lib::ExprValue* value = Evaluate(formula, content);
        EXPECT_EQ(value ? std::optional(value->GetFloat()) : std::nullopt, answer) << formula;
    }
}

// Two monsters on opposite sides, with a few skills and effects. Formulas run with "self" acting on "target".
class FormulaTest : public BattlefieldTest {
protected:
    enum : uint32_t { kAttack = 1, kChannel, kBigChannel, kSacrifice };
    enum : uint32_t { kMark = 1, kCurse, kPoison, kFleeting, kEcho, kThorns };

    FormulaTest() {
        WriteFile("npc.csv",
                  "ID,Sex,DefaultAttackId,colorSkillId,OnEvent\n"
                  "900,2,1,2;3;4;0,\n901,1,0,0;0;0;0,\n902,1,0,0;0;0;0,OnCreate\n");
        WriteFile("skill.csv",
                  "ID,IsBig,ReleaseType,PreTime,LoadingTime,NoDamage,LaunchTmpSelf,LaunchSelf\n"
                  "1,0,3,100,5000,1,,\n2,0,3,100,5000,1,,\n3,1,3,100,5000,1,,\n"
                  "4,0,2,100,,1,AddDodge(9),Die;AddLif(1)\n");
        WriteFile("effect.csv",
                  "ID,Special,Benefit,TargetCount,LoadingPeriod,BeforeLoadingTmpSelf,LoadingSelf,m_Trigger_Total,"
                  "m_pTrigger_SelfBeAttack\n"
                  "1,0,1,1,,,,,\n"
                  "2,7,1,1,,,,,\n"
                  "3,0,1,1,100,,\"AddHp(-EffParam1,3);AddEffect(2)\",,\n"
                  "4,0,1,1,100,AddDodge(9),RemoveEffect(4);AddLif(EffParam2),,\n"
                  "5,0,1,1,100,,AddEffect(5),,\n"
                  "6,0,1,1,,,,1,AddLif(EffTriggerParam)\n");
    }

    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(BattlefieldTest::SetUp());
        content.self = self = &Spawn(400);
        content.target = target = &Spawn(600);
        target->side = 1;
        self->direction.x = 1;
        target->direction.x = -1;
    }

    void Do(const std::string& text) { EXPECT_TRUE(Evaluate(text, content)) << text; }
    void Undo(const std::string& text) { EXPECT_TRUE(Evaluate(text, content, true)) << text; }

    CGameNpc* self = nullptr;
    CGameNpc* target = nullptr;
    SExprContent content;
};
