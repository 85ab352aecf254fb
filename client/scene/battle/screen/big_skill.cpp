#include "client/scene/battle/screen/big_skill.h"

#include "common/battle/ai/aim.h"
#include "common/battle/operator/skill_operator.h"
#include "common/battle/skill/skill_container.h"
#include "common/battle/skill/skill_system.h"
#include "common/model/creature/npc.h"

namespace {

CSkillInstance* FindBigSkill(const CGameNpc& npc) {
    for (int color = 0; color < kColorCount; ++color) {
        CSkillInstance* skill = npc.Skills().GetColorSkill(color);
        if (skill && skill->GetSkillClass() && skill->GetSkillClass()->isBig) return skill;
    }
    return nullptr;
}

}  // namespace

int GetBigSkillRange(const CGameNpc& npc) {
    return npc.Skills().UseSkill_MaxRange(FindBigSkill(npc));
}

bool HasBigSkillTarget(CGameNpc& npc) {
    CSkillInstance* skill = FindBigSkill(npc);
    SGameTarget target;
    return skill && ReturnTarget(&npc, skill, target);
}

bool CastBigSkill(CGameNpc& npc) {
    CSkillInstance* skill = FindBigSkill(npc);
    SGameTarget target;
    return skill && ReturnTarget(&npc, skill, target) &&
           SkillSystem_Shared()->GetOperator()->UseSkill(&npc, skill, target, true);
}
