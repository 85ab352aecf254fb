/*
 * Reports the hero's casts to the server and applies its answers to the battle objects. A cast
 * leaves through OnUseReport; RC_UseBegin, the RC_Phase variants and RC_UseEnd then steer it, with
 * the operator moving the running release on. Effects concern the hero alone, while damage and
 * missiles are looked up by creature id and may belong to other fighters. Messages for a fighter
 * that cannot be found are dropped.
 */
#include "client/systems/skill_client.h"

#include <algorithm>

#include "client/core/requests.h"
#include "client/systems/sync/server_fight.h"
#include "common/battle/operator/skill_operator.h"
#include "common/battle/skill/effect.h"
#include "common/battle/skill/skill_container.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/world/world.h"

QO_DEFINE_CLASS(CGsSkillClt, CGsSkill, 0)

namespace {

// What the news of a phase means for the hero.
enum PhaseStep : unsigned { kNothing = 0, kCoolDown = 1, kLeavePreAct = 2, kLeaveLoading = 4 };

CSkillContainer* FindSkills(uint32_t creatureId) {
    const CGameNpc* npc = ObjectCast<CGameNpc>(FindFighter(creatureId));
    // Null both for an unknown id and for a creature that is not a CGameNpc; the missile handlers
    // rely on this.
    return npc ? &npc->Skills() : nullptr;
}

// Only the hit points: shields, fury and death come as messages of their own.
void ApplyDamage(const SDamageData& damage) {
    CGameCreature* victim = FindFighter(damage.creatureId);
    if (!victim) return;
    int32_t& hp = victim->data.hp;
    // A hit that was resisted or met immunity takes no points, yet the limits below are still
    // applied.
    if (damage.Has(SDamageData::kHit) && !damage.Has(SDamageData::kResisted) && !damage.Has(SDamageData::kImmune)) {
        hp = Saturate(int64_t{hp} - damage.value);
    }
    // The lower limit is applied last and so wins. With 50 points, a hit of 80 gives -30, which
    // becomes 0, or 1 for a creature with keepAlive.
    hp = std::max(std::min(hp, victim->data.Value(kAttrMaxHp)), victim->traits.keepAlive ? 1 : 0);
}

}  // namespace

CGsSkillClt* SkillSystem() {
    return FindSystem<CGsSkillClt>(kSkillSystemName);
}

bool CGsSkillClt::Init(const qo_lib::QoIni& config) {
    using Self = CGsSkillClt;
    using namespace s2c_skill;
    // The template argument of RC_Phase is fixed per message, so a single body serves all six
    // phase messages.
    static const Command<Self> kCommands[] = {
        {kUseEnd, &Self::RC_UseEnd, "s2c_skill_use_end"},
        {kUseBegin, &Self::RC_UseBegin, "s2c_skill_use_begin"},
        {kPreActBegin, &Self::RC_Phase<kNothing>, "s2c_skill_release_preact_begin"},
        {kPreActEnd, &Self::RC_Phase<kLeavePreAct>, "s2c_skill_release_preact_end"},
        {kLoadingBegin, &Self::RC_Phase<kCoolDown>, "s2c_skill_release_loading_begin"},
        {kLoadingEnd, &Self::RC_Phase<kLeaveLoading>, "s2c_skill_release_loading_end"},
        {kLaunchBegin, &Self::RC_Phase<kCoolDown | kLeavePreAct | kLeaveLoading>, "s2c_skill_release_launch_begin"},
        {kLaunchEnd, &Self::RC_Phase<kNothing>, "s2c_skill_release_launch_end"},
        {kEffectAdded, &Self::RC_EffectAdded, "s2c_skill_effect_added"},
        {kEffectRemoved, &Self::RC_EffectRemoved, "s2c_skill_effect_removed"},
        {kDamageList, &Self::RC_DamageList, "s2c_skill_dmglist"},
        {kPreActPlayBack, &Self::RC_PreActPlayBack, "s2c_skill_pre_playback"},
        {kFlyAdded, &Self::RC_FlyAdded, "s2c_skill_fly_added"},
        {kFlyDelete, &Self::RC_FlyDelete, "s2c_skill_fly_del"},
        {kBonus, &Self::RC_Bonus, "s2c_skill_ultra_update"},
        {kFlyEnd, &Self::RC_FlyEnd, "s2c_skill_fly_end"},
    };
    if (!CGsSkill::Init(config)) return false;
    RegisterCmd(this, kCommands);
    // Registration and listening wait until the base class has been initialised; if that fails,
    // neither takes place.
    Listen(EVENT_SKILL_USE_REPORT, this, &Self::OnUseReport);
    return true;
}

// The hero's skills.

void CGsSkillClt::OnUseReport(CGameCreature*, uint32_t skillId, uint8_t actionId, const SGameTarget* target) {
    // The target must not be null, since it is copied into the message, and the skill id must fit
    // into 16 bits.
    Ask(c2s_skill::kUse, static_cast<uint16_t>(skillId), actionId, SGameTarget(*target));
}

void CGsSkillClt::RC_UseBegin(uint16_t) {
    m_usePending = true;
}

void CGsSkillClt::RC_UseEnd(uint16_t, uint8_t result) {
    // The flag is cleared before the operator stops the skill, so code called from there already
    // sees no pending use.
    m_usePending = false;
    GetOperator()->StopUseSkill(static_cast<EReleaseResult>(result));
}

template <unsigned kSteps>
void CGsSkillClt::RC_Phase(uint8_t kind, uint16_t skillId) {
    const CGameNpc* hero = GetOrvikHero();
    if (!hero || kind != kReleaseSkill) return;

    CSkillContainer& skills = hero->Skills();
    // The cooldown does not depend on a running release; it starts even if the hero has none.
    if (kSteps & kCoolDown) skills.SetCoolDown(skills.FindSkill(skillId));
    const CReleaseAction* release = skills.GetRunningRelease();
    const auto leaves = [release](PhaseStep step, CReleaseAction::ReleaseState phase) {
        return (kSteps & step) && release && release->GetState() == phase;
    };
    // A step counts only if the release is still in the phase to be left. kLaunchBegin carries all
    // three bits, 1 + 2 + 4 = 7: in kPreAct the first test holds, in kLoading the second, and the
    // next phase is allowed once in either case. kPreActEnd carries only 2 and does nothing in
    // kLoading.
    if (leaves(kLeavePreAct, CReleaseAction::kPreAct) || leaves(kLeaveLoading, CReleaseAction::kLoading)) {
        GetOperator()->AllowNextPhase(kReleaseSkill);
    }
}

void CGsSkillClt::RC_PreActPlayBack(uint16_t skillId, uint32_t runTime) {
    CReleaseAction* release = GetOrvikHero() ? GetOrvikHero()->Skills().GetRunningRelease() : nullptr;
    // A message that comes late, after the skill has changed or left its pre-act phase, must not
    // move another release.
    if (release && release->GetId() == skillId && release->GetState() == CReleaseAction::kPreAct) {
        release->PlayBack(runTime);
    }
}

void CGsSkillClt::RC_Bonus(uint16_t skillId, const SReleaseUltra& bonus) {
    if (const CGameNpc* hero = GetOrvikHero()) {
        // The server's bonus replaces the stored one before the update is announced, so the update
        // works with the new values.
        hero->Skills().AddSkillUltra(skillId) = bonus;
        hero->Skills().OnSkillUltraUpdate(skillId);
    }
}

// The hero's effects.

void CGsSkillClt::RC_EffectAdded(SSentEffect effect, EDamageReason reason, uint32_t) {
    // The effect is taken by value so that its copy can be moved on to the operator.
    GetOperator()->AddEffect(GetOrvikHero(), std::move(effect.copy), static_cast<EDamageReason>(reason));
}

void CGsSkillClt::RC_EffectRemoved(uint16_t effectId) {
    GetOperator()->RemoveEffect(GetOrvikHero(), effectId);
}

// The hits and missiles of all fighters.

void CGsSkillClt::RC_DamageList(uint32_t sourceId, uint8_t kind, const SSentDamages& damages) {
    CGameCreature* source = FindFighter(sourceId);
    // Without its source the whole list is dropped, including the damage to known victims.
    if (!source) return;
    // The hit points are changed before the broadcast, so listeners see the state after the hits.
    for (const SDamageData& damage : damages) ApplyDamage(damage);
    // The reference makes the event carry the address of a DamageList rather than of the message
    // type.
    const DamageList& list = damages;
    Broadcast(EVENT_RELEASE_DAMAGELIST, static_cast<EReleaseType>(kind), source, &list);
}

void CGsSkillClt::RC_FlyAdded(uint32_t creatureId, SFlyInstance missile) {
    if (CSkillContainer* skills = FindSkills(creatureId)) {
        // The container becomes the owner of the missile.
        skills->AddFly(std::make_unique<SFlyInstance>(std::move(missile)));
    }
}

void CGsSkillClt::RC_FlyDelete(uint32_t creatureId, uint8_t flyId, uint8_t mode) {
    constexpr uint32_t kLingerMs = 2000;
    CSkillContainer* skills = FindSkills(creatureId);
    SFlyInstance* missile = skills ? skills->FindFly(flyId) : nullptr;
    if (!missile) return;

    missile->deleteMode = mode;
    // Deletion at once ends the missile's life, so its pointer must not be used afterwards. In
    // other modes it stays and only gets a removal time: at 10000 ms on the local clock, that is
    // 12000.
    if (mode == SFlyInstance::kDeleteAtOnce) {
        skills->DelFly(flyId);
    } else {
        missile->removalTime = GetLocalMSecond() + kLingerMs;
    }
}

void CGsSkillClt::RC_FlyEnd(uint32_t creatureId, uint8_t flyId) {
    CSkillContainer* skills = FindSkills(creatureId);
    // The missile is handed to the container as ended; this handler does not delete it itself.
    if (SFlyInstance* missile = skills ? skills->FindFly(flyId) : nullptr) skills->OnFlyEnd(*missile);
}
