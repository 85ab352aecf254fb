/*
 * Turns the events of releases, effects, missiles and creatures into battle rules. UseSkill leads
 * to a release, the release announces its phases, and the handlers here set poses, charge costs,
 * launch missiles and resolve hits. A missile that arrives gets a release of its own, whose hits
 * come back through the same hit handler. Many handlers first narrow the creature with AsLocalNpc
 * and do nothing for one that follows a server. The phase handlers share two flags that hold back
 * the hero's next phase in a server's fight.
 */
#include "common/battle/operator/skill_operator.h"

#include <algorithm>
#include <utility>

#include "common/battle/ai/ai_object.h"
#include "common/battle/operator/hit.h"
#include "common/battle/operator/release_controls.h"
#include "common/battle/operator/release_poses.h"
#include "common/battle/skill/effect.h"
#include "common/battle/skill/skill_container.h"
#include "common/data/resources.h"
#include "common/model/creature/action.h"
#include "common/model/creature/creature_events.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"
#include "qo_lib/ini.h"

QO_DEFINE_CLASS(CSkillOperator_Clt, CGameObject, 0)

namespace {

constexpr int32_t kFuryForKill = 300;
constexpr double kPushBackShare = 0.5;

// The creature, if it is a hero or monster whose fight is computed on this device.
CGameNpc* AsLocalNpc(CGameCreature* creature) {
    return creature && !creature->FollowsServer() ? ObjectCast<CGameNpc>(creature) : nullptr;
}

// Does nothing for a caster that follows a server, so neither cooldown nor fury is charged here in
// such a fight.
void PayForSkill(const CReleaseAction& release) {
    CGameNpc* npc = AsLocalNpc(release.GetCaster());
    if (!npc) return;
    if (npc->usesCooldown) npc->Skills().SetCoolDown(release.GetSkill());
    npc->RemoveFury(npc->Skills().UseSkill_UseFury(release.GetSkill()));
}

// Callers pass the result of a Take...Pose function, so the pose is already set when this begins.
// That is why a local caster can be passed too: it gets its pose, and then nothing is sent.
// Without a pose or a skill in use there is nothing to report either.
void ReportToServer(const CReleaseAction& release, const CAction* pose) {
    CGameCreature* caster = release.GetCaster();
    const uint32_t id = ObjectCast<CGameNpc>(caster)->Skills().GetUsingSkillId();
    if (!pose || !id || !caster->FollowsServer()) return;
    Broadcast(EVENT_SKILL_USE_REPORT, caster, id, pose->id, &release.GetTarget());
}

// No other skill can begin while one is in use, unless that one is the normal attack.
void LetOthersBegin(CGameNpc& npc, uint32_t usedId, bool able) {
    const CSkillInstance* attack = npc.Skills().GetDefaultSkill();
    // If the normal attack has id 7 and usedId is 7, the state isn't touched, and another skill
    // can replace the attack while it runs.
    if (!attack || attack->id != usedId) npc.State_Set(kStateRelease, able, false);
}

// Only a local holder gets a position, creator or child as target. In the remaining cases the
// effect is aimed at its own holder.
SGameTarget GetEffectTarget(const CGameNpc& holder, ETargetType type) {
    if (holder.FollowsServer()) return SGameTarget::Of(&holder);
    if (type == kTargetPosition) return SGameTarget::At(holder.position.x);
    if (type == kTargetCreator || type == kTargetChild) return CReleaseAction::GetRelative(holder, type);
    return SGameTarget::Of(&holder);
}

// The missile notes the caster's current action and the local time, so this has to be called while
// the action that throws it is still the current one. The container owns the missile afterwards.
void LaunchMissile(CGameNpc& caster, const CReleaseAction& release, float targetX) {
    auto missile = std::make_unique<SFlyInstance>();
    missile->id = caster.GenerateFlyId();
    missile->releaseKind = static_cast<uint8_t>(release.GetKind());
    missile->skillClass = release.GetSkill()->GetSkillClass();
    missile->x = caster.position.x;
    missile->targetX = targetX;
    missile->actionId = caster.Action().GetCurActionId();
    missile->startTime = GetLocalMSecond();
    missile->maxHits = release.GetParam().missile.count;
    caster.Skills().AddFly(std::move(missile));
}

}  // namespace

// Must run before the first cast. Without these listeners a release would still play, but nobody
// would pay for it, show it or resolve its hits.
bool CSkillOperator_Clt::Init() {
    using Self = CSkillOperator_Clt;
    Listen(EVENT_RELEASE_PREACT_BEGIN, this, &Self::OnPreActBegin);
    Listen(EVENT_RELEASE_PREACT_END, this, &Self::OnPreActEnd);
    Listen(EVENT_RELEASE_LOADING_BEGIN, this, &Self::OnLoadingBegin);
    Listen(EVENT_RELEASE_LOADING_END, this, &Self::OnLoadingEnd);
    Listen(EVENT_RELEASE_LAUNCH_BEGIN, this, &Self::OnLaunchBegin);
    Listen(EVENT_SKILL_USE_BEGIN, this, &Self::OnUseBegin);
    Listen(EVENT_SKILL_USE_END, this, &Self::OnUseEnd);
    Listen(EVENT_SKILL_EFFECT_REMOVED, this, &Self::OnEffectRemoved);
    Listen(EVENT_SKILL_EFFECT_ADDED, this, &Self::OnEffectAdded);
    Listen(EVENT_RELEASE_FLY_EFFECT, this, &Self::OnFlyEffect);
    Listen(EVENT_RELEASE_HIT, this, &Self::OnHit);
    Listen(EVENT_RELEASE_DAMAGELIST, this, &Self::OnDamageList);
    Listen(EVENT_CRE_DIE, this, &Self::OnDie);
    Listen(EVENT_CRE_ATTACK, this, &Self::OnAttack);
    Listen(EVENT_CRE_BEATTACK, this, &Self::OnBeAttacked);
    Listen(EVENT_FLY_HIT, this, &Self::OnFlyHit);
    Listen(EVENT_CRE_MAP_CHANGED, this, &Self::OnMapChanged);
    // Without the settings file the rate stays 0.
    if (const qo_lib::QoIni* settings = GetGameSpecialIni()) settings->GetEntry("pvp", "hitRate", &m_heavyHitRate);
    return true;
}

// Casting.

bool CSkillOperator_Clt::UseSkill(CGameNpc* npc, CSkillInstance* skill, const SGameTarget& target, bool check) {
    // These are refused even when "check" is false, because everything below relies on the skill's
    // class.
    if (!npc || !skill || !skill->GetSkillClass()) return false;
    if (check && !CheckUseSkill(npc, skill, target, 0, 0)) return false;
    // Only in a server war does a big skill start here like any other.
    if (!skill->GetSkillClass()->isBig || npc->IsInServerWar()) return StartRelease(*npc, *skill, target);

    if (npc->GetAI() && npc->GetAI()->IsUserMoving()) return false;
    const uint32_t inUse = npc->Skills().GetUsingSkillId();
    // Asking again for the skill that is already pending or in use counts as success. A repeated
    // call therefore neither restarts it nor announces it twice.
    if (skill->id == npc->pendingSkillId || skill->id == inUse) return true;
    StopUseSkill(npc, inUse, kResultCancelled);
    // The id is set before the broadcast, so a listener that reacts at once already finds the
    // skill pending.
    npc->pendingSkillId = skill->id;
    Broadcast(EVENT_USE_BIG_SKILL, static_cast<CGameCreature*>(npc), skill);
    return true;
}

// The running release ends before anything here can fail, so even a refused call cancels the skill
// that was in use.
bool CSkillOperator_Clt::StartRelease(CGameNpc& npc, CSkillInstance& skill, const SGameTarget& target) {
    CSkillContainer& skills = npc.Skills();
    skills.EndReleaseAction(kResultCancelled);
    if (!npc.GetMap()) return false;  // nothing would tick the release, or undo what it does
    CReleaseAction* release = skills.CreateReleaseAction(MakeReleaseControl(npc, kReleaseSkill));
    if (!release) return false;
    if (!release->Init(kReleaseSkill, skill.id, skills.FindSkillUltra(skill.id), &npc, target, !npc.FollowsServer())) {
        qo_lib::qoLog().Error("pre release action error:%d", skill.id);
        return false;
    }
    // The use is registered before Play, because the phase handlers ask for the id of the skill in
    // use when they report. In the other order the first phase could go unreported.
    skills.OnUseSkillBegin(skill.id, target);
    release->Play();
    return true;
}

bool CSkillOperator_Clt::CheckUseSkill(CGameNpc* npc, CSkillInstance* skill, const SGameTarget& target, int tolerance,
                                       int slack) {
    return npc && npc->Skills().CheckUseSkill(skill, target, tolerance, slack);
}

// The caller names the skill it means. If another one is in use by now, or no release is running,
// nothing is stopped and the result is false.
bool CSkillOperator_Clt::StopUseSkill(CGameNpc* npc, uint32_t id, EReleaseResult result) {
    if (!npc || npc->Skills().GetUsingSkillId() != id || !npc->Skills().GetRunningRelease()) return false;
    npc->Skills().EndReleaseAction(result);
    return true;
}

bool CSkillOperator_Clt::StopUseSkill(EReleaseResult result) {
    CGameNpc* hero = GetOrvikHero();
    return hero && StopUseSkill(hero, hero->Skills().GetUsingSkillId(), result);
}

void CSkillOperator_Clt::OnUseBegin(CGameCreature* owner, uint32_t id) {
    // Both flags start cleared, so the end of a phase left over from the previous skill can't push
    // the new one onward.
    m_serverPhaseOver = m_localPhaseOver = false;
    if (CGameNpc* npc = AsLocalNpc(owner)) LetOthersBegin(*npc, id, false);
}

void CSkillOperator_Clt::OnUseEnd(CGameCreature* owner, uint32_t id, EReleaseResult result) {
    CGameNpc* npc = AsLocalNpc(owner);
    if (const CSkillInstance* skill = npc ? npc->Skills().FindSkill(id) : nullptr) {
        // Lifts the block that OnUseBegin has set, whatever the result of the use was.
        LetOthersBegin(*npc, id, true);
        const int forbiddenTime = skill->GetSkillClass()->param.forbiddenTime;
        if (forbiddenTime < 1) {
            Broadcast(EV_CreSpecialStateChanged, owner);
        } else {
            // With a forbidden time of 500 and the clock at 10000, the container is given 10500, a
            // point in time and not a duration.
            npc->Skills().AddCreatureForbidden(GetLocalMSecond() + static_cast<uint32_t>(forbiddenTime));
        }
    }
    const EAction pose = owner->Action().GetCurActionType();
    // Only the poses of the phases before the launch are dropped. A launch pose plays to its end
    // even if the skill was interrupted.
    if (result != kResultCompleted && (pose == ACT_PrePose || pose == ACT_Lead)) owner->Action().Set(ACT_Clear);
}

// The phases of a skill.

void CSkillOperator_Clt::OnPreActBegin(CReleaseAction* release) {
    if (release->GetKind() == kReleaseSkill) ReportToServer(*release, TakePreActPose(*release));
}

void CSkillOperator_Clt::OnPreActEnd() {
    // Only notes that the hero's own time is over. The step to the next phase is made by
    // _Do_ReleaseAction, once the server's flag is set as well.
    m_localPhaseOver = true;
}

void CSkillOperator_Clt::OnLoadingBegin(CReleaseAction* release) {
    if (release->GetKind() != kReleaseSkill) return;
    PayForSkill(*release);
    // The release is asked again after paying, so one that has stopped by then takes no pose.
    if (release->IsRunning()) ReportToServer(*release, TakeLoadingPose(*release));
}

void CSkillOperator_Clt::OnLoadingEnd(CReleaseAction* release, CGameCreature* caster) {
    m_localPhaseOver = true;
    if (release->GetKind() == kReleaseSkill && !caster->FollowsServer()) caster->Action().Set(ACT_Clear);
}

void CSkillOperator_Clt::OnLaunchBegin(CReleaseAction* release, CGameCreature* caster) {
    if (release->GetKind() != kReleaseSkill) return;
    PayForSkill(*release);
    const bool alreadyReported = release->GetPhases().preAct || release->GetPhases().loading;
    // After a pre-act or loading phase the server already knows of the skill, so a caster that
    // follows it neither reports nor takes a launch pose here. A skill that begins with its launch
    // is reported now. A local caster takes the pose in both cases.
    if (!caster->FollowsServer() || !alreadyReported) ReportToServer(*release, TakeLaunchPose(*release));
}

void CSkillOperator_Clt::AllowNextPhase(EReleaseType mode) {
    m_serverPhaseOver = true;
    _Do_ReleaseAction(mode);
}

// Called from both sides: by AllowNextPhase and by the release's control when a phase ends. If the
// server allows the step first, that call finds m_localPhaseOver still false and returns; a later
// call, with both flags set, makes the step. A release in its launch isn't moved on from here.
void CSkillOperator_Clt::_Do_ReleaseAction(EReleaseType mode) {
    const CGameNpc* hero = GetOrvikHero();
    CReleaseAction* release = hero && mode == kReleaseSkill ? hero->Skills().GetRunningRelease() : nullptr;
    if (!release || release->GetState() == CReleaseAction::kLaunch || !m_serverPhaseOver || !m_localPhaseOver) return;
    // Cleared before Play, because the next phase may set them again while Play is running.
    m_serverPhaseOver = m_localPhaseOver = false;
    release->Play();
}

// Effects.

bool CSkillOperator_Clt::AddEffect(CGameNpc* npc, std::unique_ptr<CEffectInstance> effect, EDamageReason reason) {
    return npc && npc->Effects().AddEffect(std::move(effect), reason, false);
}

bool CSkillOperator_Clt::RemoveEffect(CGameNpc* npc, uint32_t id) {
    return npc && npc->Effects().RemoveEffect(id, kResultCompleted, true);
}

// In a server's fight the release only keeps the time.
void CSkillOperator_Clt::OnEffectAdded(CGameCreature* holder, CEffectInstance* effect) {
    CGameNpc* npc = ObjectCast<CGameNpc>(holder);
    // An effect gets one release only. One that the holder doesn't keep under its id is passed
    // over, as the release would belong to an effect that isn't in force.
    if (!npc || effect->release || npc->Effects().FindEffect(effect->id) != effect) return;
    const bool isLocal = !npc->FollowsServer();
    const SGameTarget target = GetEffectTarget(*npc, effect->GetEffectClass()->param.targetType);
    auto made = std::make_unique<CReleaseAction>(MakeReleaseControl(*npc, kReleaseEffect));
    if (!made->Init(kReleaseEffect, effect->id, nullptr, npc, target, isLocal)) return;

    // The effect owns its release before it plays, so whatever Play sets off can find it there.
    effect->release = std::move(made);
    CReleaseAction& release = *effect->release;
    release.Play();
    if (!isLocal) return;
    const uint32_t left = effect->remainingTime;
    // Lets an effect that is already partly used up end on time: with a loading time of 5000 and
    // 2000 left, the release continues from 3000. A remaining time of 0 leaves the full loading
    // time.
    if (left && left < release.GetLoadingTime()) release.SetStateRunTime(release.GetLoadingTime() - left);
    npc->data.RecomputeAttrTemp();
}

void CSkillOperator_Clt::OnEffectRemoved(CGameCreature* holder) {
    if (CGameNpc* npc = AsLocalNpc(holder)) npc->data.RecomputeAttrTemp();
}

// Missiles and hits.

void CSkillOperator_Clt::OnFlyEffect(CReleaseAction* release, CGameCreature* caster) {
    CGameNpc* npc = AsLocalNpc(caster);
    if (!npc || release->GetKind() != kReleaseSkill) return;
    const SReleaseParam& param = release->GetParam();
    if (param.targetType != kTargetPosition) {
        // A straight missile only needs a side, so its target is a single step ahead: 399 for a
        // caster at 400 with a direction of -1.
        if (param.missile.type == kMissileStraight) LaunchMissile(*npc, *release, npc->position.x + npc->direction.x);
    } else if (param.missile.type == kMissileToPoint) {
        const SGameTarget target = release->GetTarget();
        // With three chosen places and a limit of two targets, missiles fly to the first two
        // places.
        const int count =
            std::min(target.GetPositionCount(), npc->Skills().UseSkill_MaxTargetCount(release->GetSkill()));
        for (int i = 0; i < count; ++i) LaunchMissile(*npc, *release, target.positions[i]);
    }
}

void CSkillOperator_Clt::OnFlyHit(SFlyInstance* missile, const SGameTarget* target) {
    CGameNpc* npc = AsLocalNpc(missile->owner);
    if (!npc) return;
    // OnHit runs inside Play below and takes the missile's id from this member. One hit can lead
    // to another, so the outer id is kept and put back at the end.
    const uint8_t outer = std::exchange(m_hittingFlyId, missile->id);
    const auto id = static_cast<uint32_t>(missile->skillClass->id);
    // This release lives only as long as the call.
    CReleaseAction release(MakeReleaseControl(*npc, kReleaseMissile));
    if (release.Init(kReleaseMissile, id, npc->Skills().FindSkillUltra(id), npc, *target, true)) release.Play();
    m_hittingFlyId = outer;
}

// Effects are resolved before the skill look-up, because their id doesn't name a skill. For the
// others the caster must still have the skill, or the hit has no consequences. The missile's id is
// passed on for missile releases alone, so a direct hit that happens meanwhile gets 0.
void CSkillOperator_Clt::OnHit(CReleaseAction* release, CGameCreature* caster, uint32_t id, CGameCreature* target) {
    CGameNpc* npc = AsLocalNpc(caster);
    if (!npc) return;
    if (release->GetKind() == kReleaseEffect) return ResolveEffectHit(*release, *target);
    if (!npc->Skills().FindSkill(id)) return;
    ResolveSkillHit(*release, *target, m_heavyHitRate, release->GetKind() == kReleaseMissile ? m_hittingFlyId : 0);
}

// Victims gain fury in proportion to the share of hit points they lose: 50 damage to a creature
// with a maximum of 200 gives 250 times the rate. A victim that isn't found on the map is treated
// like one without hit points and skipped, which also avoids dividing by zero.
void CSkillOperator_Clt::OnDamageList(EReleaseType /*kind*/, CGameCreature* source, const DamageList* damages) {
    if (!source || source->FollowsServer()) return;
    for (const SDamageData& damage : *damages) {
        if (!damage.Has(SDamageData::kHit) || damage.value <= 0 || !source->GetMap()) continue;
        CGameCreature* victim = source->GetMap()->FindCreById(damage.creatureId);
        const int32_t maxHp = victim ? victim->data.Value(kAttrMaxHp) : 0;
        if (maxHp <= 0) continue;
        victim->AddFury(
            Truncate(GetHpToFuryRate() * static_cast<float>(damage.value) * 1000 / static_cast<float>(maxHp)));
    }
}

// What happens to creatures.

void CSkillOperator_Clt::OnDie(CGameCreature* dead, CGameCreature* killer) {
    CGameNpc* npc = AsLocalNpc(dead);
    if (!npc) return;
    // The trigger fires before the effects are stopped, otherwise an effect that ends on death
    // could never react to the death.
    npc->Effects().FireTrigger(kTriggerDie, killer ? killer->GetObjId() : 0);
    if (killer) killer->AddFury(kFuryForKill);
    npc->Effects().StopEffectsThat(&CEffectClass::endsOnDeath);
    StopUseSkill(npc, npc->Skills().GetUsingSkillId(), kResultInterrupted);
}

void CSkillOperator_Clt::OnAttack(CGameCreature* attacker) {
    if (CGameNpc* npc = AsLocalNpc(attacker)) npc->Effects().StopEffectsThat(&CEffectClass::endsOnAttack);
}

void CSkillOperator_Clt::OnBeAttacked(CGameCreature* victim) {
    CGameNpc* npc = AsLocalNpc(victim);
    if (!npc) return;
    npc->Effects().StopEffectsThat(&CEffectClass::endsOnBeAttacked);

    const CSkillContainer& skills = npc->Skills();
    // Fetched only after the effects have been stopped, so that no pointer to the release is held
    // while they end. A skill that has reached its launch can't be broken any more.
    CReleaseAction* release = skills.GetRunningRelease();
    if (!release || release->GetState() == CReleaseAction::kLaunch) return;
    // A miss rate of 0.3 leaves a chance of 0.7 that the attack disturbs the skill.
    if (!qo_lib::GetProb(1 - skills.UseSkill_BreakMissRate(skills.GetUsingSkill()))) return;
    const EBreakType type = skills.UseSkill_BreakType(skills.GetUsingSkill(), release->GetState());
    const bool windsUp = release->GetState() == CReleaseAction::kPreAct;
    // The two sides differ in what happens to the remaining break types. During the pre-act only
    // kBreakInterrupt stops the skill, and every other type pushes it back. After that only
    // kBreakPushBack pushes it back, and every other type stops it.
    if (windsUp ? type == kBreakInterrupt : type != kBreakPushBack) {
        release->Stop(kResultInterrupted);
    } else {
        release->PlayBack(kPushBackShare);
    }
}

void CSkillOperator_Clt::OnMapChanged(CGameCreature* creature, int change) {
    CGameNpc* npc = ObjectCast<CGameNpc>(creature);
    if (!npc || (change != kMapEntered && change != kMapLeft)) return;
    // Nothing ticks a creature that has left the map. Its skill and missiles would continue in its next fight.
    if (change == kMapLeft) {
        npc->Skills().EndReleaseAction(kResultCancelled);
        npc->Skills().ClearFly();
    }
    // A pending skill is dropped on entering as well as on leaving, so it can't begin on a map for
    // which it wasn't chosen.
    npc->pendingSkillId = 0;
    npc->Skills().ResetTime();
    // On leaving this runs for every npc, with true. On entering it runs with false, and only in a
    // local fight.
    if (change == kMapLeft || (npc->GetMap() && !npc->FollowsServer()))
        npc->Skills().ApplyBattleActions(change == kMapLeft);
}
