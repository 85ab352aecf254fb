/*
 * Drives a release from phase to phase and runs its row's statement lists on the caster and the
 * targets. Init looks up the row and computes the times, Play enters the next enabled phase, and
 * Tick moves the clock of the wind-up and the channel. When either of these is over, the release
 * pauses and tells its controller, which calls Play to go on. The launch takes no time and
 * finishes inside Play. Statements and event handlers may call back and end the release, so steps
 * that follow them often check the state again.
 */
#include "common/battle/release/release_action.h"

#include <algorithm>
#include <utility>

#include "common/battle/release/damage_collector.h"
#include "common/battle/skill/effect.h"
#include "common/battle/skill/skill_container.h"
#include "common/expr/game_expression.h"
#include "common/model/creature/npc.h"
#include "common/world/world.h"

QO_DEFINE_ABSTRACT_CLASS(CReleaseAction, qo_lib::QoObject)

CReleaseAction* CReleaseAction::s_pGameCurrentReleaseAction = nullptr;

// The four lists of a duty or a launch, in the order in which they run.
struct CReleaseAction::SStrike {
    // The enum puts Self and Target before the Tmp lists, but here the temporary ones come first.
    // The compiler won't notice swapped initializers, as the types are equal.
    EReleaseParam_Action temporarySelf;
    EReleaseParam_Action temporaryTarget;
    EReleaseParam_Action self;
    EReleaseParam_Action target;
};

namespace {

// Marks a release as the current one for a scope. Scopes nest, for instance when the controller
// calls Play from inside Tick, and each destructor puts back the pointer that its constructor
// found.
class CurrentRelease {
public:
    explicit CurrentRelease(CReleaseAction* release)
        : m_outer(std::exchange(CReleaseAction::s_pGameCurrentReleaseAction, release)) {}
    ~CurrentRelease() { CReleaseAction::s_pGameCurrentReleaseAction = m_outer; }

private:
    CReleaseAction* const m_outer;
};

}  // namespace

CReleaseAction::CReleaseAction(std::unique_ptr<IReleaseActionControl> control) : m_control(std::move(control)) {
    m_control->m_release = this;
}

bool CReleaseAction::Init(EReleaseType kind, uint32_t id, const SReleaseUltra* bonus, CGameCreature* caster,
                          const SGameTarget& target, bool apply) {
    const CGameNpc* npc = ObjectCast<CGameNpc>(caster);
    if (!npc || id == 0) return false;
    if (kind == kReleaseEffect) {
        m_effect = npc->Effects().FindEffect(id);
        if (!m_effect) return false;
        m_param = &m_effect->GetEffectClass()->param;
    } else {
        m_skill = kind == kReleaseSkill || kind == kReleaseMissile ? npc->Skills().FindSkill(id) : nullptr;
        if (!m_skill) return false;
        m_param = &m_skill->GetSkillClass()->param;
    }
    m_kind = kind;
    m_id = id;
    m_caster = caster;
    m_target = target;
    m_apply = apply;
    m_playing = false;
    m_result = kResultNone;
    if (bonus) m_bonus = *bonus;

    // The context copies the caster, the skill and the effect from the fields, so they must be set
    // before this line.
    const SExprContent content = MakeContent(caster);
    m_phases = GetValue_ReleaseMode(*m_param, &m_bonus, content);
    if (m_phases.preAct) m_preTime = GetValue_PreTime(*m_param, &m_bonus, content);
    if (m_phases.loading) {
        m_loadingTime = GetValue_LoadingTime(*m_param, &m_bonus, content);
        m_loadingPeriod = GetValue_LoadingPeriod(*m_param, &m_bonus, content);
    }
    return true;
}

void CReleaseAction::Play() {
    if (m_playing || IsEnded()) return;
    const CurrentRelease current(this);
    m_playing = true;
    // The first phase keeps the clock as it is, so a time given to SetStateRunTime before the
    // first Play starts the release part-way through.
    if (m_state != kIdle) m_runTime = 0;

    if (m_state < kPreAct && m_phases.preAct) {
        EnterPreAct();
    } else if (m_state < kLoading && m_phases.loading) {
        EnterLoading();
    } else if (m_state < kLaunch && m_phases.launch) {
        EnterLaunch();
    } else if (m_state != kIdle) {
        End(kResultCompleted);
    }
    // Handles what is due at once, such as the end of a wind-up of 0 ms or a duty listed for time
    // 0.
    Tick(0);
}

void CReleaseAction::Tick(uint32_t elapsedMs) {
    if (!m_playing) return;
    const CurrentRelease current(this);
    // Keeps the clock from wrapping in a channel without end: at 4294967290 an elapsed time of 10
    // is cut to 5.
    elapsedMs = std::min(elapsedMs, UINT32_MAX - m_runTime);
    if (m_state == kPreAct) {
        TickPreAct(elapsedMs);
    } else if (m_state == kLoading) {
        TickLoading(elapsedMs);
    }
}

bool CReleaseAction::Stop(EReleaseResult result) {
    if (IsEnded()) return false;
    const CurrentRelease current(this);
    ReverseLoadingTemporaries();
    End(result);
    return true;
}

void CReleaseAction::End(EReleaseResult result) {
    if (IsEnded()) return;
    m_result = result;
    m_state = kEnded;
    m_playing = false;
    // A skill or missile that applies its statements gives up its creature target here. Effects
    // keep theirs, and so does a release aimed at a position.
    if (m_apply && m_kind != kReleaseEffect && m_target.IsCreature()) m_forgottenTarget = std::exchange(m_target, {});
}

SGameTarget CReleaseAction::GetFinalTarget() const {
    if (!m_forgottenTarget.IsCreature()) return m_target;
    return m_forgottenTarget.GetCreature() ? m_forgottenTarget : SGameTarget();
}

// At 500 of 2000 ms the wind-up gives 0.25 and the channel, which counts down, 0.75. A length of 0
// gives 1 instead of dividing by zero.
float CReleaseAction::GetProgressRate() const {
    const auto share = [this](uint32_t whole) { return static_cast<float>(m_runTime) / static_cast<float>(whole); };
    switch (m_state) {
        case kPreAct:
            return m_preTime ? share(m_preTime) : 1;
        case kLoading:
            return m_loadingTime ? 1 - share(m_loadingTime) : 1;
        default:
            return m_state == kLaunch ? 1 : 0;
    }
}

// The wind-up.

void CReleaseAction::EnterPreAct() {
    m_state = kPreAct;
    m_damages.clear();
    Announce(EVENT_RELEASE_PREACT_BEGIN);
    m_control->Control_PreActBegin();
}

void CReleaseAction::TickPreAct(uint32_t elapsedMs) {
    m_runTime += elapsedMs;
    if (m_runTime < m_preTime) return;
    // Must come before the controller is told. It may call Play from inside Control_PreActEnd, and
    // Play does nothing while m_playing is set.
    Pause();
    Announce(EVENT_RELEASE_PREACT_END);
    m_control->Control_PreActEnd();
}

void CReleaseAction::PlayBack(double share) {
    // With a wind-up of 2000 ms, a share of 0.25 takes off 500: 1200 becomes 700, and 300 becomes
    // 0 instead of wrapping. A negative share changes nothing.
    const auto back = static_cast<uint32_t>(std::max(0, Truncate(share * m_preTime)));
    PlayBack(m_runTime - std::min(back, m_runTime));
}

void CReleaseAction::PlayBack(uint32_t runTime) {
    if (m_state != kPreAct) return;
    m_runTime = runTime;
    Announce(EVENT_RELEASE_PREPLAYBACK);
}

// The channel.

// Each duty searches for its own targets, and not before. So the two "BeforeLoading" lists for targets find nobody.
void CReleaseAction::EnterLoading() {
    m_state = kLoading;
    m_targets.count = 0;
    if (m_apply && StrikesItself() && !qo_lib::GetProb(_GetExprMissRate())) {
        _ExecuteStatement(kBeforeLoadingTmpSelf, m_caster);
        // Set after the list has run. If that list calls Stop, Stop still finds false and takes
        // nothing back, so the next line does it. If the second list calls Stop, Stop takes the
        // temporaries back itself.
        m_temporariesApplied = true;
        if (IsEnded()) return ReverseLoadingTemporaries();  // by the list that just ran
        _ExecuteStatement(kBeforeLoadingSelf, m_caster);
        if (IsEnded()) return;
    }
    m_damages.clear();
    Announce(EVENT_RELEASE_LOADING_BEGIN);
    m_control->Control_LoadingBegin();
}

void CReleaseAction::TickLoading(uint32_t elapsedMs) {
    const uint32_t before = m_runTime;
    m_runTime += elapsedMs;
    if (m_loadingPeriod) {
        // Counts the multiples of the period passed in this tick. From 900 to 2100 with a period
        // of 500 that is 4 - 1 = 3 duties, for 1000, 1500 and 2000.
        uint32_t due = m_runTime / m_loadingPeriod - before / m_loadingPeriod;
        for (; due > 0 && m_state == kLoading; --due) DoDuty();
    } else {
        while (m_state == kLoading && IsListedDutyDue()) DoDuty();
    }
    const bool timeIsUp = m_loadingTime && m_runTime >= m_loadingTime;
    if (m_state == kLoading && (timeIsUp || HasLostItsVictim())) EndLoading();
}

bool CReleaseAction::IsListedDutyDue() const {
    const std::vector<int>& times = m_param->loadingPeriods;
    // The count is the index of the next time, so with the list 500, 300 both duties wait for 500.
    // In 64 bits a negative time stays negative and is due at once.
    return m_dutyCount < times.size() && int64_t{m_runTime} >= times[m_dutyCount];
}

bool CReleaseAction::HasLostItsVictim() const {
    if (m_param->benefit != kBenefitHostile || m_param->targetType != kTargetCreature) return false;
    const CGameCreature* victim = m_target.GetCreature();
    return !victim || victim->IsDead() || !victim->HasState(kStateBeHit);
}

void CReleaseAction::DoDuty() {
    // Counted even when nothing is applied, because the loop over the listed times ends by this
    // count.
    ++m_dutyCount;
    if (!StrikesItself()) {
        Announce(EVENT_RELEASE_FLY_EFFECT);
    } else if (m_apply) {
        SearchMultiTargets();
        Strike({kLoadingTmpSelf, kLoadingTmpTarget, kLoadingSelf, kLoadingTarget});
        m_targets.count = 0;
    }
    m_damages.clear();
}

void CReleaseAction::EndLoading() {
    // Comes first because the controller may start the launch at once, which would then run with
    // the channel's temporaries.
    ReverseLoadingTemporaries();
    Pause();
    Announce(EVENT_RELEASE_LOADING_END);
    m_control->Control_LoadingEnd();
}

void CReleaseAction::ReverseLoadingTemporaries() {
    // The flag is cleared before the list runs, so a Stop from one of its statements can't take
    // the effects back twice.
    if (std::exchange(m_temporariesApplied, false) && m_apply) _ExecuteStatement(kBeforeLoadingTmpSelf, m_caster, true);
}

// The launch.

void CReleaseAction::EnterLaunch() {
    if (m_phases.preAct && !IsTargetInReach()) {
        Stop(kResultInterrupted);
        return;
    }
    m_state = kLaunch;
    if (StrikesItself()) SearchMultiTargets();
    m_damages.clear();
    Announce(EVENT_RELEASE_LAUNCH_BEGIN);
    m_control->Control_LaunchBegin();
    if (IsEnded()) return;

    if (!StrikesItself()) {
        Announce(EVENT_RELEASE_FLY_EFFECT);
    } else if (m_apply) {
        Strike({kLaunchTmpSelf, kLaunchTmpTarget, kLaunchSelf, kLaunchTarget});
    }
    // Sent even if a statement has ended the release. End then keeps the earlier result.
    Announce(EVENT_RELEASE_LAUNCH_END);
    m_control->Control_LaunchEnd();
    End(kResultCompleted);
}

bool CReleaseAction::IsTargetInReach() {
    const SExprContent content = MakeContent(m_caster);
    // A caster that follows the server gets a tolerance of 10000 instead of 100 for a skill aimed
    // at a creature, if the target count is above 0.
    const bool serverDecides = m_caster->FollowsServer() && m_kind == kReleaseSkill && m_target.IsCreature() &&
                               GetValue_MaxCount(*m_param, &m_bonus, content) > 0;
    return CheckTarget(*m_caster, m_target, *m_param, GetValue_MaxRange(*m_param, &m_bonus, content), nullptr,
                       serverDecides ? kAnyDistance : kLaunchTolerance);
}

// Applies a duty or a launch to its targets.

bool CReleaseAction::StrikesItself() const {
    // A missile's hit uses a row that has a missile. Without the second test it would send off
    // another one instead of striking.
    return !m_param->HasMissile() || m_kind == kReleaseMissile;
}

float CReleaseAction::_GetExprMissRate() {
    return GetValue_MissRate(*m_param, &m_bonus, MakeContent(m_caster));
}

// All statements run even when one of them ends the release, because a skill may cost its caster's life.
void CReleaseAction::Strike(const SStrike& lists) {
    // Comes before the draw, so a missed attack still counts as an attack for both sides.
    NotifyAttacks();

    const bool missed = qo_lib::GetProb(_GetExprMissRate());
    STargetList changed;
    if (!missed) {
        _ExecuteStatement(lists.temporarySelf, m_caster);
        ForEachTarget([&](CGameCreature& target) {
            changed.Add(target);
            _ExecuteStatement(lists.temporaryTarget, &target);
        });
        // Its scope covers the Self and Target lists, but neither the temporary lists nor the hit
        // event.
        const CDamageCollector collector(m_damages);
        // The temporary statements may have moved the caster to another map, and then its own list
        // is skipped.
        if (m_caster->GetMap() == m_field) _ExecuteStatement(lists.self, m_caster);
        ForEachTarget([&](CGameCreature& target) { _ExecuteStatement(lists.target, &target); });
    }

    // Targets are announced after a miss too, so the event doesn't prove that the statements ran.
    if (!IsEnded()) {
        ForEachTarget([&](CGameCreature& target) {
            Broadcast(EVENT_RELEASE_HIT, this, m_caster, m_id, &target, m_singleTarget);
        });
    }

    if (missed) return;
    _ExecuteStatement(lists.temporarySelf, m_caster, true);
    for (const uint32_t id : changed) {  // wherever the creatures are by now
        if (CGameCreature* target = World()->FindCreature(id)) _ExecuteStatement(lists.temporaryTarget, target, true);
    }
}

void CReleaseAction::NotifyAttacks() {
    if (m_param->benefit == kBenefitFriendly) return;
    ForEachTarget([this](CGameCreature& target) {
        if (&target == m_caster) return;
        m_caster->OnDoAttack(&target);
        target.OnBeAttacked(m_caster);
    });
}

// Looks up each id just before its visit, because an earlier visit may have removed the creature.
// An id without a target is skipped.
template <class Visit>
void CReleaseAction::ForEachTarget(Visit visit) const {
    for (const uint32_t id : m_targets) {
        if (CGameCreature* target = FindTarget(id)) visit(*target);
    }
}

SExprContent CReleaseAction::MakeContent(CGameCreature* target) {
    SExprContent content(m_caster);
    content.target = target;
    content.release = this;
    content.skill = m_skill;
    content.effect = m_effect;
    return content;
}

void CReleaseAction::_ExecuteStatement(EReleaseParam_Action list, CGameCreature* target, bool reverse) {
    const ExprList& statements = m_param->statements[list];
    if (!statements.empty()) GameExpr()->ExecuteExprList(statements, MakeContent(target), reverse);
}

void CReleaseAction::_ExecuteStatement(EReleaseParam_Action list, const qo_lib::QoVertex3& position, bool reverse) {
    SExprContent content = MakeContent(m_caster);
    content.position = position;
    GameExpr()->ExecuteExprList(m_param->statements[list], content, reverse);
}

void CReleaseAction::Announce(qo_lib::QoEventDefine& event) {
    Broadcast(event, this, m_caster, m_id);
}
