/*
 * Decides how a release gets from one phase to the next: if the caster follows a server, the end
 * of a phase goes to the shared skill operator, otherwise the release plays on by itself.
 */
#include "common/battle/operator/release_controls.h"

#include "common/battle/operator/skill_operator.h"
#include "common/battle/skill/skill_system.h"
#include "common/model/creature/creature.h"

void CReleaseCtrl_Clt::AskOperator() const {
    const CGsSkill* system = SkillSystem_Shared();
    if (system && system->GetOperator()) system->GetOperator()->_Do_ReleaseAction(m_mode);
}

std::unique_ptr<IReleaseActionControl> MakeReleaseControl(const CGameCreature& caster, EReleaseType mode) {
    if (caster.FollowsServer()) return std::make_unique<CReleaseCtrl_Clt>(mode);
    return std::make_unique<CReleaseCtrl_CltReal>(mode);
}
