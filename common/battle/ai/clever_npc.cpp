/*
 * Decides, on each patrol update, between the ultimate, another skill and the normal attack.
 * ScanTar first picks the nearest foe; TrySkill then asks CheckSkill for a usable skill with its
 * target, and the first cast ends the update. Only when no skill goes out does the creature turn
 * or attack normally.
 */
#include "common/battle/ai/clever_npc.h"

#include <utility>

#include "common/battle/ai/aim.h"
#include "common/battle/skill/skill_container.h"
#include "common/model/creature/npc.h"

void CAICleverNpc::AttackMode(CGameCreature& target, bool /*skillsOnly*/) {
    if (!DecideToTurn(target)) DecideNormalAttack(target);
}

void CAICleverNpc::ExecuteStatePatrol() {
    if (IsCasting(m_npc) || !m_npc.HasState(kStateRelease)) {
        // A request for the ultimate that is still open during a cast is dropped here, not saved
        // for later.
        bigSkillPending = false;
        return;
    }
    if (HasJustUsedSkill()) return;
    CGameCreature* enemy = ScanTar();
    if (!enemy) return StopWalking();

    // The exchange stands on the left so that the request is used up even when bigSkillFirst is
    // set, and even when the attempt fails.
    const bool wantsBigSkill = std::exchange(bigSkillPending, false) || bigSkillFirst;
    if ((wantsBigSkill && TrySkill(*enemy, true)) || TrySkill(*enemy, false)) return;
    AttackMode(*enemy, false);
    Attack(*enemy);
}

// A skill without a target must be able to reach the enemy, unless it is the ultimate and the player has asked for it.
bool CAICleverNpc::TrySkill(const CGameCreature& enemy, bool big) {
    SGameTarget target;
    CSkillInstance* skill = CheckSkill(target, big);
    if (!skill || IsTooEarlyFor(*skill)) return false;

    const bool isAimed = target.kind != kTargetNone;
    const bool atOnce = big && (isAimed || !bigSkillFirst);
    if (!atOnce) {
        if (!isAimed && static_cast<float>(m_npc.Skills().UseSkill_MaxRange(skill)) < Distance(m_npc, enemy)) {
            return false;
        }
        m_npc.SetDirection(enemy.position.x);
        FacePosition(m_npc, target);
        // The skill's own target is faced last, so it wins over the enemy that was faced above.
        if (const CGameCreature* creature = target.GetCreature()) m_npc.SetDirection(creature->position.x);
    }
    UseSkill(*skill, target);
    return true;
}

CSkillInstance* CAICleverNpc::CheckSkill(SGameTarget& target, bool big) {
    const CSkillContainer& skills = m_npc.Skills();
    for (int color = 0; color < kColorCount; ++color) {
        CSkillInstance* skill = skills.GetColorSkill(color);
        if (!skill || skill->GetSkillClass()->isBig != big) continue;
        if (CanUse(skill, target)) return skill;
        // An unusable ultimate ends the search, and the talent skill doesn't replace it. The
        // talent skill is reached for big only when no color holds an ultimate.
        if (big) return nullptr;
    }
    return CanUse(skills.GetTalentSkill(), target) ? skills.GetTalentSkill() : nullptr;
}

bool CAICleverNpc::CanUse(CSkillInstance* skill, SGameTarget& target) {
    // ReturnTarget must come first, because CheckUseSkill judges the target that it fills in.
    return ReturnTarget(&m_npc, skill, target) && m_npc.Skills().CheckUseSkill(skill, target, 0, 0);
}
