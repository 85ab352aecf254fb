/*
 * Gives a caster the action that shows a phase of its skill, and fills in the skill, the point to
 * face and the targets. The three entry points share one helper that sets the action on the
 * caster, so a refusal appears there as null and is handed on. Target and position are read when
 * the phase begins, not when the skill was chosen.
 */
#include "common/battle/operator/release_poses.h"

#include "common/battle/release/release_action.h"
#include "common/expr/game_expression.h"
#include "common/model/creature/action.h"
#include "common/model/creature/creature.h"

namespace {

// With a direction of -1, a creature at 300 gets -700.
float GetPointAhead(const CGameCreature& creature) {
    return creature.position.x + creature.direction.x * 1000;
}

// A target creature that no longer exists counts like no target, and the caster goes on looking
// ahead.
float GetAim(const CReleaseAction& release) {
    const SGameTarget& target = release.GetTarget();
    if (target.kind == kTargetPosition) return target.positions[0];
    const CGameCreature* creature = target.GetCreature();
    return creature ? creature->position.x : GetPointAhead(*release.GetCaster());
}

template <class Pose>
Pose* TakePose(const CReleaseAction& release, float faceToX) {
    Pose* pose = release.GetCaster()->Action().Set<Pose>();
    if (!pose) return nullptr;
    pose->kind = static_cast<uint8_t>(release.GetKind());
    pose->skillId = static_cast<uint16_t>(release.GetId());
    pose->faceToX = faceToX;
    return pose;
}

}  // namespace

CAction* TakePreActPose(const CReleaseAction& release) {
    auto* pose = TakePose<CActionPrePose>(release, GetAim(release));
    if (pose && release.GetTarget().GetCreature()) pose->targetId = release.GetTarget().creatureId;
    return pose;
}

CAction* TakeLoadingPose(const CReleaseAction& release) {
    auto* pose = TakePose<CActionLead>(release, GetAim(release));
    if (!pose) return nullptr;
    pose->releaseParam = &release.GetParam();
    // The result carries the pose's own id, so it can only be added once the caster has taken the
    // action.
    if (release.GetTarget().GetCreature()) pose->results.push_back({release.GetTarget().creatureId, true, pose->id});
    return pose;
}

CAction* TakeLaunchPose(const CReleaseAction& release) {
    CGameCreature* caster = release.GetCaster();
    const SReleaseParam& param = release.GetParam();
    SExprContent content(caster);
    content.skill = release.GetSkill();
    const bool atPosition = param.targetType == kTargetPosition;
    // The count comes from a formula that sees the caster and the skill. A skill aimed at a
    // position takes the list of targets even when that formula gives 0.
    const bool atMany = GameExpr()->GetExprInteger(param.targetCount, content) >= 1 || atPosition;
    const bool atCreature = param.targetType >= kTargetCreature && param.targetType <= kTargetChild;
    // For kinds outside the creature range the caster itself is the subject, and so the single
    // result when the list isn't used.
    const CGameCreature* subject = atCreature ? release.GetTarget().GetCreature() : caster;

    float faceToX = GetPointAhead(*caster);
    if (atPosition) faceToX = release.GetTarget().positions[0];
    if (atCreature) faceToX = subject ? subject->position.x : 0;
    auto* pose = TakePose<CActionLaunch>(release, faceToX);
    if (!pose) return nullptr;

    pose->releaseParam = &param;
    if (atMany) {
        for (const uint32_t id : release.GetTargets())
            pose->results.push_back({id, release.IsSingleTarget(), pose->id});
    } else {
        pose->results.push_back({subject ? subject->GetObjId() : 0, release.IsSingleTarget(), pose->id});
    }
    return pose;
}
