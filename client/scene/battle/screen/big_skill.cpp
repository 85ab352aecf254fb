/*
 * Finds a fighter's ultimate, tells whether it can be cast now, and casts it. IsBigSkillReady
 * checks fury, permission, reach and target. CastBigSkill looks for skill and target again, as
 * both may have changed since, and leaves the remaining checks to the skill operator.
 */
#include "client/scene/battle/screen/big_skill.h"

#include "client/scene/battle/screen/current_fight.h"
#include "common/battle/ai/aim.h"
#include "common/battle/operator/skill_operator.h"
#include "common/battle/skill/skill_container.h"
#include "common/battle/skill/skill_system.h"
#include "common/model/creature/npc.h"

namespace {

// The first big skill in the order of colors wins. Skills without a class are passed over.
CSkillInstance* FindBigSkill(const CGameNpc& npc) {
    for (int color = 0; color < kColorCount; ++color) {
        CSkillInstance* skill = npc.Skills().GetColorSkill(color);
        if (skill && skill->GetSkillClass() && skill->GetSkillClass()->isBig) return skill;
    }
    return nullptr;
}

}  // namespace

bool CanReachFoe(const CGameNpc& hero, int range) {
    bool canReach = false;
    ForEachFighter([&](CGameNpc& npc, CDisplayNpc& figure) {
        // The comparison is strict: a foe exactly at the range is out of reach, and a range of 0
        // reaches nobody.
        if (npc.side != hero.side && !figure.IsDead() && Distance(npc, hero) < static_cast<float>(range))
            canReach = true;
    });
    return canReach;
}

int GetBigSkillRange(const CGameNpc& npc) {
    return npc.Skills().UseSkill_MaxRange(FindBigSkill(npc));
}

bool IsBigSkillReady(CGameNpc& npc) {
    if (npc.IsDead() || npc.data.fury < CGameCreature::kMaxFury || !npc.marks.mayUseBigSkill) return false;
    CSkillInstance* skill = FindBigSkill(npc);
    SGameTarget target;
    return skill && CanReachFoe(npc, GetBigSkillRange(npc)) && ReturnTarget(&npc, skill, target);
}

bool CastBigSkill(CGameNpc& npc) {
    CSkillInstance* skill = FindBigSkill(npc);
    SGameTarget target;
    return skill && ReturnTarget(&npc, skill, target) &&
           SkillSystem_Shared()->GetOperator()->UseSkill(&npc, skill, target, true);
}
