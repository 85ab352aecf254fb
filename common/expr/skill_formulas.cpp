// Formulas with which talents, equipment and effects improve one skill, until they run in reverse.

#include "common/battle/skill/skill_container.h"
#include "common/expr/formula.h"
#include "common/model/creature/npc.h"

namespace {

// Adds one bonus to the given field of a skill's entry, or takes it back when the formula runs in
// reverse. Floating fields flip the sign here, while integer fields get their signed amount from
// call.Change. WrapAdd lets an integer sum overflow and still be undone: INT32_MAX plus 1 gives
// INT32_MIN, and adding -1 to that gives INT32_MAX again.
template <class Value>
void AddBonus(CSkillContainer& skills, uint32_t skillId, Value SReleaseUltra::*field, const CFormulaCall& call,
              int amountIndex) {
    Value& value = skills.AddSkillUltra(skillId).*field;
    if constexpr (std::is_floating_point_v<Value>) {
        value += call.reverse ? -call.Float(amountIndex) : call.Float(amountIndex);
    } else {
        value = static_cast<Value>(WrapAdd(value, call.Change(amountIndex)));
    }
    // The update has to follow the change, so that whatever it triggers sees the new value.
    skills.OnSkillUltraUpdate(skillId);
}

// The field is a template argument, so each table row gets its own plain function. Argument 0 is
// the skill id and argument 1 the amount.
template <auto kField>
bool Improve(CGameNpc& target, const CFormulaCall& call) {
    AddBonus(target.Skills(), call.Int(0), kField, call, 1);
    return true;
}

// Takes no skill id: the creature's default skill is looked up on each call, so the amount is
// argument 0. Without a default skill nothing changes and the formula reports failure.
bool AddAttackCoolDown(CGameNpc& target, const CFormulaCall& call) {
    const CSkillInstance* attack = target.Skills().GetDefaultSkill();
    if (!attack) return false;
    AddBonus(target.Skills(), attack->id, &SReleaseUltra::cdTime, call, 0);
    return true;
}

// The second column names the arguments in the order in which the functions index them.
CFormula g_formulas[] = {
    {"SkillAddCdTime", "skill amount", OnTarget<Improve<&SReleaseUltra::cdTime>>},
    {"SkillAddPreTime", "skill amount", OnTarget<Improve<&SReleaseUltra::preTime>>},
    {"SkillAddLoadingTime", "skill amount", OnTarget<Improve<&SReleaseUltra::loadingTime>>},
    {"SkillAddLoadingPeriod", "skill amount", OnTarget<Improve<&SReleaseUltra::loadingPeriod>>},
    {"SkillAddUseFury", "skill amount", OnTarget<Improve<&SReleaseUltra::useFury>>},
    {"SkillAddMaxCount", "skill amount", OnTarget<Improve<&SReleaseUltra::targetCount>>},
    {"SkillAddMaxRange", "skill amount", OnTarget<Improve<&SReleaseUltra::maxRange>>},
    {"SkillAddTargetRadius", "skill amount", OnTarget<Improve<&SReleaseUltra::targetRadius>>},
    {"SkillAddDamagePhy", "skill amount", OnTarget<Improve<&SReleaseUltra::damagePhy>>},
    {"SkillAddDamageMagic", "skill amount", OnTarget<Improve<&SReleaseUltra::damageMagic>>},
    {"SkillAddMissRate", "skill amount", OnTarget<Improve<&SReleaseUltra::missRate>>},
    {"SkillAddBreakMissRate", "skill amount", OnTarget<Improve<&SReleaseUltra::breakMissRate>>},
    {"BaseSkillAddCdTime", "amount", OnTarget<AddAttackCoolDown>},
};

}  // namespace
