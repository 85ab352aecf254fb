// How an AI decides what to do to a target, and carries it out.

#include <cmath>

#include "common/battle/ai/ai_object.h"
#include "common/battle/ai/aim.h"
#include "common/battle/operator/skill_operator.h"
#include "common/battle/skill/skill_container.h"
#include "common/battle/skill/skill_system.h"
#include "common/expr/game_expression.h"
#include "common/model/creature/npc.h"
#include "common/world/game_host.h"
#include "common/world/world.h"

namespace {

// Milliseconds after a skill in which DecideSkill proposes no other, which leaves room for normal
// attacks.
constexpr uint32_t kPauseAfterSkill = 1000;
// Serves both as the distance at which a target behind the creature is too close to turn to, and
// as the margin by which an approach ends inside the attack range.
constexpr int kCloseBy = 10;
constexpr float kStepAwayLength = 15;
constexpr int kSkillTolerance = 30;
constexpr int kAttackTolerance = 10;

bool Cast(CGameNpc& npc, CSkillInstance* skill, const SGameTarget& target) {
    const CGsSkill* system = SkillSystem_Shared();
    return system && system->GetOperator() && system->GetOperator()->UseSkill(&npc, skill, target, false);
}

int32_t GetPlainTargetCount(CGameNpc& npc, const SReleaseParam& param) {
    return CReleaseAction::GetValue_MaxCount(param, nullptr, SExprContent(&npc));
}

}  // namespace

// DecideToTurn has to come first because it resets the decision. If it finds nothing to do and the
// creature lacks kStateRelease, or no skill or attack is possible, the decision stays kWait.
void CAIObject::AttackMode(CGameCreature& target, bool skillsOnly) {
    if (DecideToTurn(target) || !m_npc.HasState(kStateRelease)) return;
    if (!DecideSkill(target) && !skillsOnly) DecideNormalAttack(target);
}

// The creature turns by walking: towards a target that is far away, and away from one that is too close.
bool CAIObject::DecideToTurn(const CGameCreature& target) {
    m_decision = {};
    const float way = target.position.x - m_npc.position.x;
    // Negative only when the target lies behind. A target at the same x, such as the creature
    // itself, never causes a turn.
    if (!(way * m_npc.direction.x < 0)) return false;
    // At 100 and facing right, with a target at 60, the way is -40: the creature approaches and
    // stops at 70. With a target at 95 it first walks on to 115, from where the target is 20 away
    // and can be approached.
    if (std::fabs(way) > kCloseBy) {
        m_decision.kind = kApproach;
        m_decision.keepDistance = kCloseBy;
    } else {
        m_decision.kind = kStepAway;
        m_decision.moveX = GetForwardPos(m_npc, kStepAwayLength);
    }
    return true;
}

// Takes the first usable skill, in the order of the colors, with the talent skill in the extra
// last round. Only ids are kept, so that Attack can find out whether skill and target still exist.
bool CAIObject::DecideSkill(const CGameCreature& target) {
    if (HasJustUsedSkill()) return false;
    const CSkillContainer& skills = m_npc.Skills();
    for (int color = 0; color <= kColorCount; ++color) {
        CSkillInstance* skill = color < kColorCount ? skills.GetColorSkill(color) : skills.GetTalentSkill();
        if (!skill || !CanUseOn(*skill, target)) continue;
        m_decision = {kUseSkill, skill->id, target.GetObjId()};
        return true;
    }
    return false;
}

bool CAIObject::CanUseOn(CSkillInstance& skill, const CGameCreature& target) const {
    if (skill.GetSkillClass()->isPassive) return false;
    CSkillContainer& skills = m_npc.Skills();
    const SReleaseParam& param = skill.GetSkillClass()->param;
    switch (param.targetType) {
        case kTargetCreature:
            return skills.CheckUseSkill(&skill, SGameTarget::Of(&target), kSkillTolerance, 0);
        case kTargetPosition:
            return GetPlainTargetCount(m_npc, param) >= 1 &&
                   skills.CheckUseSkill(&skill, SGameTarget::At(target.position.x), kSkillTolerance, 0);
        // The check below gets no target and so can't judge the distance to this one. That is why
        // the range is compared here.
        case kTargetNone:
            return GetPlainTargetCount(m_npc, param) >= 1 &&
                   static_cast<float>(skills.UseSkill_MaxRange(&skill)) >= Distance(m_npc, target) &&
                   skills.CheckUseSkill(&skill, {}, 0, 0);
        default:
            return false;
    }
}

void CAIObject::DecideNormalAttack(const CGameCreature& target) {
    CSkillContainer& skills = m_npc.Skills();
    CSkillInstance* attack = skills.GetDefaultSkill();
    if (!attack) return;
    const int32_t range = skills.UseSkill_MaxRange(attack);
    // With a range of 100 and a target 150 away, the distance to keep is 90. The creature walks 60
    // and then stands 10 inside its range, so a small movement of the target doesn't put it out of
    // reach at once.
    if (static_cast<float>(range) < Distance(m_npc, target)) {
        m_decision.kind = kApproach;
        m_decision.keepDistance = range - kCloseBy;
    } else if (skills.CheckUseSkill(attack, {}, kAttackTolerance, 0)) {
        m_decision = {kNormalAttack, 0, target.GetObjId()};
    }
}

// A time of 0 means that no skill was used yet. At exactly 1000 milliseconds the pause still
// holds.
bool CAIObject::HasJustUsedSkill() const {
    return m_lastSkillUse && GetLocalMSecond() - m_lastSkillUse <= kPauseAfterSkill;
}

// Stricter than the pause in DecideSkill when the times are long. With a pose time of 800 and a
// preparation of 500, a skill may be decided on after 1001 milliseconds but is held back until
// 1300 have passed.
bool CAIObject::IsTooEarlyFor(CSkillInstance& skill) const {
    if (!m_lastSkillUse) return false;
    const SReleaseParam& param = skill.GetSkillClass()->param;
    const int64_t poseTime = m_npc.IsInServerWar() ? param.poseTimePvP : param.poseTime;
    return GetLocalMSecond() - m_lastSkillUse < poseTime + m_npc.Skills().UseSkill_PreTime(&skill);
}

// Every decision returns from the switch, so the error is logged only for a value outside the
// enumeration.
void CAIObject::Attack(CGameCreature& target) {
    switch (m_decision.kind) {
        case kWait:
            return;
        case kApproach:
            if (const std::optional<float> x = GetTracePos(target)) MoveTo(m_npc, *x);
            return;
        case kStepAway:
            return MoveTo(m_npc, m_decision.moveX);
        case kUseSkill:
            return UseDecidedSkill(target);
        case kNormalAttack:
            // Looked up again by id, because the decision holds no pointer; nothing happens if the
            // foe is gone. The cast itself names no target, so the creature is turned to the foe
            // beforehand.
            if (const CGameCreature* foe = World()->FindCreature(m_decision.targetId)) {
                m_npc.SetDirection(foe->position.x);
                Cast(m_npc, m_npc.Skills().GetDefaultSkill(), {});
            }
            return;
    }
    qo_lib::qoLog().Error("[AI Error]AI In State Combat, But Cannot Get Attack Mode");
}

std::optional<float> CAIObject::GetTracePos(const CGameCreature& target) {
    const float way = Distance(m_npc, target) - static_cast<float>(m_decision.keepDistance);
    if (way < 0) return std::nullopt;
    // The turn must precede GetForwardPos, which measures along the current direction. Otherwise a
    // target behind the creature would send it the wrong way.
    m_npc.SetDirection(target.position.x);
    return GetForwardPos(m_npc, way);
}

void CAIObject::UseDecidedSkill(const CGameCreature& target) {
    const CGameCreature* decided = World()->FindCreature(m_decision.targetId);
    CSkillInstance* skill = m_npc.Skills().FindSkill(m_decision.skillId);
    if (!decided || !skill) return;
    // The creature turns even when it is too early to cast, so it already faces the target while
    // it waits.
    m_npc.SetDirection(decided->position.x);
    if (IsTooEarlyFor(*skill)) return;

    const ETargetType type = skill->GetSkillClass()->param.targetType;
    // Stays empty for a skill that takes no target.
    SGameTarget aim;
    if (type == kTargetCreature) aim = SGameTarget::Of(decided);
    if (type == kTargetPosition) aim = SGameTarget::At(target.position.x);
    UseSkill(*skill, aim);
}

// Notes the time whatever the cast returns. Both HasJustUsedSkill and IsTooEarlyFor count from
// here.
void CAIObject::UseSkill(CSkillInstance& skill, const SGameTarget& target) {
    Cast(m_npc, &skill, target);
    m_lastSkillUse = GetLocalMSecond();
}
