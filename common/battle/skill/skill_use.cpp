// When a creature may use a skill, what using it does, and the times that start then.

#include <algorithm>

#include "common/battle/skill/skill_container.h"
#include "common/data/language.h"
#include "common/expr/game_expression.h"
#include "common/model/creature/creature.h"
#include "common/world/game_host.h"

namespace {

// An end of 0 means that no cool-down is set. The end itself no longer counts as waiting: with an
// end of 5000, 4999 waits and 5000 doesn't. The unit is the caller's, milliseconds or rounds.
bool IsWaiting(uint32_t end, int64_t now) {
    return end != 0 && now < end;
}

}  // namespace

void CSkillContainer::Tick(uint32_t elapsedMs) {
    // Clearing must come first: what the release and the missiles retire further down then
    // survives until the next call.
    m_spent.clear();
    m_spentMissiles.clear();
    if (m_forbiddenUntil && GetLocalMSecond() >= m_forbiddenUntil) RemoveCreatureForbidden();
    ProcessReleaseAction(elapsedMs);
    TickFly(elapsedMs);
}

bool CSkillContainer::CheckUseSkill(CSkillInstance* skill, const SGameTarget& target, int tolerance, int slack) {
    errorText.clear();
    const CSkillClass* row = skill ? skill->GetSkillClass() : nullptr;
    if (!row) return false;
    const bool serverWar = m_owner->IsInServerWar();
    if (m_owner->FollowsServer() && target.IsCreature() && UseSkill_MaxTargetCount(skill) > 0) {
        // Replaces the caller's tolerance, but only for a creature as the target and a skill that
        // has a target count.
        tolerance = CReleaseAction::kAnyDistance;
    }
    // Computed in 64 bits, so the sum can't wrap. At 10000 with a slack of 200, a skill that is
    // ready at 10150 passes, because 10200 is compared. The public cool-down gets the same slack.
    const int64_t now = int64_t{GetLocalMSecond()} + slack;
    // A skill that cuts in ignores the skill in use, the public cool-down and the release state.
    // Its own cool-down still holds. In a server war, big skills wait their turn like the others.
    const bool cutsIn = row->isBig && !serverWar;

    if ((m_usingSkillId && !cutsIn) || !IsAbleToUse(*skill)) return false;
    if (IsWaiting(skill->coolDownEnd, now)) return Refuse("MSG_USESKILL_ERROR_NOT_CD");
    if (row->isPassive) return false;
    if (!cutsIn && !CheckTurn(m_publicCdEnd, now)) return false;
    return CheckCostAndTarget(*skill, target, target.GetCreature(), tolerance);
}

bool CSkillContainer::CheckUseSkill(uint32_t id, const SGameTarget& target, int tolerance, int slack) {
    CSkillInstance* skill = FindSkill(id);
    return skill ? CheckUseSkill(skill, target, tolerance, slack) : Refuse("MSG_USESKILL_ERROR_NOT_HAVE");
}

bool CSkillContainer::CheckUseSkillRoundFight(CSkillInstance* skill, const SGameTarget& target, int16_t round) {
    errorText.clear();
    const CSkillClass* row = skill ? skill->GetSkillClass() : nullptr;
    if (!row || row->isPassive || (m_usingSkillId && !row->isBig) || !IsAbleToUse(*skill)) return false;
    // Here the cool-down end is compared with a round number, so it must have been stored as a
    // round and not as a time.
    if (IsWaiting(skill->coolDownEnd, round)) return Refuse("MSG_USESKILL_ERROR_NOT_CD");
    if (!row->isBig && !CheckTurn(roundPublicCdEnd, round)) return false;
    // Target kinds after kTargetCorpse are passed on without a subject. The range gets no
    // tolerance in this mode.
    return CheckCostAndTarget(*skill, target, target.kind <= kTargetCorpse ? target.GetCreature() : nullptr, 0);
}

bool CSkillContainer::Refuse(const char* textKey) {
    errorText = LanStringFind(textKey);
    return false;
}

bool CSkillContainer::IsAbleToUse(const CSkillInstance& skill) const {
    if (m_owner->IsDead()) return false;
    // The default skill needs no more than a living owner, so losing kStateSkill doesn't stop it.
    // Big skills need both states.
    if (&skill == GetDefaultSkill()) return true;
    return m_owner->HasState(kStateSkill) && (!skill.GetSkillClass()->isBig || m_owner->HasState(kStateBigSkill));
}

bool CSkillContainer::CheckTurn(uint32_t publicCdEnd, int64_t now) {
    if (IsWaiting(publicCdEnd, now)) return false;
    // Refuse returns false, so a missing state fails with a text, while a running public cool-down
    // fails with errorText left empty.
    return m_owner->HasState(kStateRelease) || Refuse("MSG_USESKILL_NOT_ATTACK");
}

// The release conditions are checked for the subject, or for the owner when there is none.
bool CSkillContainer::CheckCostAndTarget(CSkillInstance& skill, const SGameTarget& target, CGameCreature* subject,
                                         int tolerance) {
    // Having exactly the needed fury is enough. It is only compared here, not spent.
    if (m_owner->data.fury < UseSkill_UseFury(&skill)) return Refuse("MSG_USESKILL_NOT_FURY");

    const SReleaseParam& param = skill.GetSkillClass()->param;
    SExprContent content = MakeContent(&skill);
    if (subject) content.target = subject;
    int failed = 0;
    if (!GameExpr()->GetExprListBool(param.releaseConditions, content, &failed)) {
        errorText = param.GetReleaseConditionDesc(failed);
        return false;
    }
    return CReleaseAction::CheckTarget(*m_owner, target, param, UseSkill_MaxRange(&skill), &errorText, tolerance);
}

CReleaseAction* CSkillContainer::CreateReleaseAction(std::unique_ptr<IReleaseActionControl> control) {
    EndReleaseAction(kResultCancelled);
    // Reporting the old end runs listeners, and one of them may have filled m_release again. That
    // release then stays, and the control passed in is destroyed on return.
    if (m_release) return nullptr;
    m_release = std::make_unique<CReleaseAction>(std::move(control));
    return m_release.get();
}

void CSkillContainer::ProcessReleaseAction(uint32_t elapsedMs) {
    if (!m_release) return;
    // A release that ends during its own Tick is reported by the next call, not by this one.
    if (m_release->IsRunning()) return m_release->Tick(elapsedMs);

    const CReleaseAction& release = *m_release;
    // The move leaves the object at its address, so the reference stays valid. It also empties
    // m_release before the listeners run, which lets them start a new release and lets
    // OnUseSkillEnd notice it.
    m_spent.push_back(std::move(m_release));
    if (m_usingSkillId) OnUseSkillEnd(release);
}

void CSkillContainer::EndReleaseAction(EReleaseResult result) {
    CReleaseAction* release = m_release.get();
    if (!release) return;
    release->Stop(result);
    // Stop can lead to other code that already processes or replaces the release; going on would
    // then hit the newer one. Comparing addresses works because the old object is still held in
    // m_spent and its address can't be reused.
    if (release == m_release.get()) ProcessReleaseAction(0);
}

void CSkillContainer::OnUseSkillBegin(uint32_t id, const SGameTarget& target) {
    // Set before the broadcast, so listeners can already ask for the skill in use. An id the owner
    // doesn't have is kept and broadcast too, but starts no public cool-down.
    m_usingSkillId = id;
    if (const CSkillInstance* skill = FindSkill(id)) {
        const SReleaseParam& param = skill->GetSkillClass()->param;
        int32_t length = GameExpr()->GetExprInteger(param.publicCdTime, SExprContent(m_owner));
        if (m_owner->IsInServerWar()) length = param.ScaleForPvp(length);
        // A formula may give a negative length. Without the clamp, -300 would be cast to
        // 4294966996 milliseconds.
        SetNextPublicCDTick(static_cast<uint32_t>(std::max(0, length)));
    }
    Broadcast(EVENT_SKILL_USE_BEGIN, m_owner, id, &target);
}

void CSkillContainer::OnUseSkillEnd(const CReleaseAction& release) {
    const SGameTarget target = release.GetFinalTarget();
    // The id is still set while listeners run, so GetUsingSkill gives them the skill that has just
    // ended.
    Broadcast(EVENT_SKILL_USE_END, m_owner, m_usingSkillId, release.GetResult(), &target);
    if (!m_release) m_usingSkillId = 0;  // unless a listener has begun the next use
}

void CSkillContainer::OnEvent_CreatureLeaveWorld(CGameCreature* creature) {
    CReleaseAction* release = m_release.get();
    if (!release || !release->GetTarget().IsCreature()) return;
    if (release->GetTarget().creatureId != creature->GetObjId()) return;
    release->Stop(kResultInterrupted);
    // The pointer is usable even if Stop has led to a new release, since the old one then waits in
    // m_spent. The target goes before the end is reported below.
    release->ClearTarget();
    if (release == m_release.get()) ProcessReleaseAction(0);
}

void CSkillContainer::AddCreatureForbidden(uint32_t until) {
    if (until <= GetLocalMSecond()) return;
    // Gives the states back before taking them again, so that one removal is enough later. The new
    // time replaces the old one even if it is earlier: 3000 after 5000 ends at 3000.
    RemoveCreatureForbidden();
    m_forbiddenUntil = until;
    LetOwnerAct(false);
}

void CSkillContainer::RemoveCreatureForbidden() {
    // Without this check, a call with nothing to undo would give back states that something else
    // has taken.
    if (!m_forbiddenUntil) return;
    m_forbiddenUntil = 0;
    LetOwnerAct(true);
}

// Only undoes what this skill has taken away. Undoing more would end a stun.
void CSkillContainer::SetStaggering(bool staggering) {
    if (staggering == m_staggering) return;
    m_staggering = staggering;
    LetOwnerAct(!staggering);
}

// Each call with false needs exactly one with true. m_forbiddenUntil and m_staggering record
// whether theirs is still open.
void CSkillContainer::LetOwnerAct(bool able) {
    m_owner->State_LockEvent();
    m_owner->State_Set(kStateMove, able, true);
    m_owner->State_Set(kStateRelease, able, true);
    m_owner->State_UnlockEvent();
}

void CSkillContainer::SetNextPublicCDTick(uint32_t length) {
    m_publicCdLength = length;
    m_publicCdEnd = GetLocalMSecond() + length;
}

void CSkillContainer::SetCoolDown(CSkillInstance* skill) {
    if (!skill) return;
    skill->coolDownEnd = GetLocalMSecond() + static_cast<uint32_t>(UseSkill_CDTime(skill));
    // The end is kept twice: the checks read it from the instance, while the map answers by id
    // without needing one.
    SetCoolDown(skill->id, skill->coolDownEnd);
}

uint32_t CSkillContainer::GetCoolDown(uint32_t id) const {
    const auto found = m_coolDowns.find(id);
    return found == m_coolDowns.end() ? 0 : found->second;
}

void CSkillContainer::ResetTime() {
    // Goes through the function instead of zeroing the time, because the owner must get its states
    // back. Staggering has no end time and is left alone.
    RemoveCreatureForbidden();
    m_publicCdEnd = m_publicCdLength = roundPublicCdEnd = 0;
    for (const auto& skill : m_skills) {
        if (skill) skill->coolDownEnd = 0;
    }
    m_coolDowns.clear();
}
