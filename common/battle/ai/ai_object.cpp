// The life of an AI, and its states.

#include "common/battle/ai/ai_object.h"

#include <cmath>

#include "common/battle/ai/ai_manager.h"
#include "common/battle/ai/aim.h"
#include "common/model/creature/action.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/world/game_host.h"
#include "common/world/world.h"
#include "qo_lib/log.h"
#include "qo_lib/time.h"

namespace {

constexpr float kArrivedWithin = 2;

}  // namespace

bool CAIObject::OnCreate() {
    m_ready = true;
    const uint32_t freezeTime = AIMgr() ? AIMgr()->GetFreezeTime() : 0;
    m_frozenUntil = freezeTime ? GetLocalMSecond() + freezeTime : 0;
    if (IsUserMoving() || GetNextState() == &m_userMove) Restart();  // an order from the previous fight
    return true;
}

// The object may outlive this call by up to a pass. Clearing the flag makes it ignore later
// updates and messages.
void CAIObject::Exit() {
    m_ready = false;
    m_npc.m_ai = nullptr;
}

bool CAIObject::IsAwake() const {
    // The flag is tested before the creature, so an AI that has been separated no longer touches
    // it.
    return !switchedOff && m_ready && !m_npc.IsDead() && !m_npc.IsDestroyed();
}

bool CAIObject::IsValid() {
    // Once the time is reached it is set to 0, and the AI can't freeze again before the next
    // OnCreate.
    if (m_frozenUntil && !qo_lib::QoTime::IsReached(m_frozenUntil, GetLocalMSecond())) return false;
    m_frozenUntil = 0;
    return IsAwake();
}

bool CAIObject::OnMessage(const SMsg& message) {
    if (!IsAwake()) return false;
    if (message.id != SMsg::kBeAttacked) return true;

    // An attack ends the initial wait at once, but only for an AI that is awake.
    m_frozenUntil = 0;
    const CGameCreature* attacker = message.argumentCount > 0 ? message.GetCreature(0) : nullptr;
    if (attacker && !m_npc.EventFlag_FBA()) {
        m_firstAttackerId = attacker->GetObjId();
        m_npc.OnMessage("OnFirstBeAttacked", static_cast<int32_t>(m_firstAttackerId));
    }
    return true;
}

CGameCreature* CAIObject::GetFirstAtt() const {
    return World()->FindCreature(m_firstAttackerId);
}

// The walk ordered by the player can't be entered by name, since it needs a position. An unknown
// name leaves the state as it is.
bool CAIObject::GoState(std::string_view name) {
    for (CState* state : {&m_idle, &m_combat, &m_patrol}) {
        if (name != state->name) continue;
        GotoState(*state);
        return true;
    }
    qo_lib::qoLog().Error("GoState Error: 不存在该状态 %s", std::string(name).c_str());
    return false;
}

void CAIObject::SetUserMovePos(float x) {
    if (!m_npc.GetMap()) return;
    m_npc.GetMap()->CheckValidCoord(x);
    m_userMoveX = x;
    GotoState(m_userMove);
}

void CAIObject::StopWalking() {
    // Other actions, such as a skill in progress, aren't interrupted.
    if (m_npc.Action().GetCurActionType() == ACT_MoveTo) m_npc.Action().Set(ACT_Clear);
}

void CAIObject::ExecuteStatePatrol() {
    // ScanTar is asked only when the creature has no target yet.
    if (m_npc.GetCurrTar() || ScanTar()) return GotoState(m_combat);
    if (m_npc.charmCount > 0) StopWalking();
}

void CAIObject::ExecuteStateCombat() {
    if (IsCasting(m_npc)) return;
    // First the creature considers itself as the target, for skills alone. If none fits,
    // GetCurrTar replaces the decision with one about the foe, and without a foe it goes back to
    // patrolling.
    AttackMode(m_npc, true);
    if (CGameCreature* target = m_decision.kind == kUseSkill ? &m_npc : GetCurrTar()) return Attack(*target);
    GotoState(m_patrol);
}

// More than a getter: it also decides what to do to the target, and Attack relies on that.
CGameCreature* CAIObject::GetCurrTar() {
    CGameCreature* target = m_npc.GetCurrTar();
    if (target) AttackMode(*target, false);
    return target;
}

void CAIObject::ExecuteStateUserMove() {
    if (IsCasting(m_npc)) return;
    // For an order to 300, the creature has arrived at 298.5 but not yet at 298. Until then the
    // walk is ordered again on each pass, and no foe is looked for.
    if (std::fabs(m_npc.position.x - m_userMoveX) < kArrivedWithin) return GotoState(m_patrol);
    MoveTo(m_npc, m_userMoveX);
}
