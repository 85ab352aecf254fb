/*
 * Runs a creature's actions one at a time. Set creates an action and, if the current one gives
 * way, swaps it in at once, but it begins only in the next Tick, which leaves the caller time to
 * fill in its fields. Outside a server war a hit reaction first goes into a single waiting slot,
 * and OnAction, SetDoing or the time limit in Tick takes it out. Current actions end through
 * _ActionUninit, which tells the creature and keeps the old object in m_ended, so that pointers to
 * it stay valid until Tick clears that list.
 */
#include <utility>

#include "common/model/creature/action.h"
#include "common/model/creature/action_errors.h"
#include "common/model/creature/npc.h"
#include "common/world/game_host.h"
#include "qo_lib/packet.h"

namespace {

constexpr uint32_t kLongestWait = 1000;  // the longest wait of a hit reaction for its hit

// By EAction. An action never gives way to one with a lower priority.
constexpr int s_aActionPriority[ACT_Max] = {0, 5, 11, 5, 5, 5, 5, 5, 7, 7};

template <class T>
std::unique_ptr<CAction> Make() {
    return std::make_unique<T>();
}

// Indexed by EAction, so the order must match the enum. ACT_None has no maker, and Create must
// refuse it before the call.
constexpr std::unique_ptr<CAction> (*kMakers[ACT_Max])() = {
    nullptr,
    Make<CActionMoveTo>,
    Make<CActionSetPos>,
    Make<CActionClear>,
    Make<CActionPlayPose>,
    Make<CActionPrePose>,
    Make<CActionLead>,
    Make<CActionLaunch>,
    Make<CActionBeatenDown>,
    Make<CActionHitPos>,
};

}  // namespace

// An id that is passed in wins, then the one from UseIdOnce, then a generated one. After
// UseIdOnce(7), the next action created without an id gets 7 and the one after it a generated id.
// The 7 is used up even if that action is refused later.
std::unique_ptr<CAction> CObjectAction::Create(EAction type, uint8_t id) {
    const bool known = type > ACT_None && type < ACT_Max;
    if (!ACTION_CHECK(known, "(eNewActID > ACT_None) && (eNewActID < ACT_Max)")) return nullptr;
    std::unique_ptr<CAction> action = kMakers[type]();
    action->owner = this;
    if (id == 0) id = std::exchange(m_nextId, uint8_t{0});
    action->id = id ? id : m_creature.GenerateActionId();
    return action;
}

// Equal priorities may replace each other, so a knockback can follow a flinch (both 7), but a move
// (5) can't interrupt either. A dead creature can still be knocked back. Idling and hit reactions
// don't restart while the same kind is current, whereas a move can follow a move.
bool CObjectAction::Accepts(EAction type) const {
    const EAction current = GetCurActionType();
    if (m_creature.IsDead() && type != ACT_BeatenDown) return false;
    if (s_aActionPriority[type] < s_aActionPriority[current]) return false;
    if (type == ACT_MoveTo) return m_creature.HasState(kStateMove);
    return type != current || (type != ACT_Clear && type != ACT_BeatenDown && type != ACT_HitPos);
}

// A refused action is freed here, and the caller gets null.
CAction* CObjectAction::_SetAction(std::unique_ptr<CAction> action) {
    return action && Accepts(action->type) ? Replace(std::move(action)) : nullptr;
}

// previousType has to be read before _ActionUninit makes the new action current. A handler may
// replace the new action during that call, but the returned pointer still holds, as m_ended then
// keeps the object.
CAction* CObjectAction::Replace(std::unique_ptr<CAction> action) {
    CAction* started = action.get();
    started->previousType = GetCurActionType();
    _ActionUninit(std::move(action));
    return started;
}

// There is one slot: a newer reaction pushes out a waiting one and starts the wait afresh.
CAction* CObjectAction::Cache(std::unique_ptr<CAction> action) {
    m_cached = std::move(action);
    m_cachedAt = GetLocalMSecond();
    return m_cached.get();
}

// The old action is replaced before its end is announced. So it ends only once, whatever a handler does.
void CObjectAction::_ActionUninit(std::unique_ptr<CAction> next) {
    const EAction nextType = next ? next->type : ACT_None;
    std::unique_ptr<CAction> old = std::exchange(m_current, std::move(next));
    // With no old action there is no end to announce, but the next one is already in place.
    if (!old) return;
    old->End(m_creature);
    old->nextType = nextType;
    m_creature.OnActionEnd(old.get());
    old->running = false;
    m_ended.push_back(std::move(old));
}

// A waiting reaction is returned without asking Accepts. That happens when it leaves the slot, so
// it may still be refused then.
CAction* CObjectAction::Set(EAction type, uint8_t id) {
    std::unique_ptr<CAction> action = Create(type, id);
    if (action && action->IsHitReaction() && !m_creature.IsInServerWar()) return Cache(std::move(action));
    return _SetAction(std::move(action));
}

CActionMoveTo* CObjectAction::SetMoveBy(int8_t direction, uint8_t id) {
    if (direction == 0) {
        const CGameNpc* npc = ObjectCast<CGameNpc>(&m_creature);
        direction = npc && npc->side == 1 ? -1 : 1;
    }
    CActionMoveTo* move = Set<CActionMoveTo>(id);
    if (move) move->direction = direction;
    return move;
}

// When x equals the current position the direction becomes -1, but the move then ends in its first
// tick without a step.
CActionMoveTo* CObjectAction::SetMoveTo(int16_t x, uint8_t id) {
    CActionMoveTo* move = SetMoveBy(x > m_creature.position.x ? 1 : -1, id);
    if (!move) return nullptr;
    move->hasTarget = true;
    move->targetX = x;
    return move;
}

CActionPlayPose* CObjectAction::SetPlayPose(const std::string& pose, bool loop, uint8_t id) {
    CActionPlayPose* play = Set<CActionPlayPose>(id);
    if (!play) return nullptr;
    play->pose = pose;
    play->loop = loop;
    return play;
}

CActionSetPos* CObjectAction::SetSetPos(float x, uint8_t id) {
    // ACT_SetPos is a known type, so Create can't return null here.
    std::unique_ptr<CAction> jump = Create(ACT_SetPos, id);
    // This comes first, because a handler may replace the action at once, and that already moves the creature to x.
    jump->As<CActionSetPos>()->x = x;
    return static_cast<CActionSetPos*>(_SetAction(std::move(jump)));
}

// Redirects the running move instead of starting another, so its id and elapsed time stay.
void CObjectAction::UpdateMoveTo(int16_t x) {
    CActionMoveTo* move = m_current ? m_current->As<CActionMoveTo>() : nullptr;
    if (!move || !move->running) return;
    move->hasTarget = true;
    move->targetX = x;
    m_creature.OnActionUpdate(move);
}

// A hit by another creature leaves the reaction waiting. The cast holds because Set and Serialize
// put only hit reactions into the slot.
void CObjectAction::OnAction(uint32_t hitId, const SActionResult& /*result*/) {
    if (!m_cached) return;
    if (!m_creature.HasState(kStateBeHit)) {
        m_cached.reset();
    } else if (static_cast<const CActionHitReaction&>(*m_cached).hitId == hitId) {
        _SetAction(std::move(m_cached));
    }
}

// Releases a waiting reaction without checking whose hit it was, then marks whichever action is
// current, even if the reaction was refused.
void CObjectAction::SetDoing() {
    _SetAction(std::move(m_cached));
    if (m_current) m_current->doing = true;
}

void CObjectAction::Interrupt() {
    m_cached.reset();
    if (s_aActionPriority[GetCurActionType()] > s_aActionPriority[ACT_Clear]) _ActionUninit();
}

void CObjectAction::_ActionInit(CAction& action) {
    // Set before the announcement, since a handler may end the action there. In that case running
    // is false and Begin is skipped.
    action.initialised = true;
    m_creature.OnActionBegin(&action);
    if (action.running && !action.Begin(m_creature)) action.running = false;
}

// The time is added first, so Advance already counts this tick: a flinch of 300 ms ends in its
// third tick of 100 ms.
void CObjectAction::_ActionTick(CAction& action, uint32_t elapsedMs) {
    action.elapsed += elapsedMs;
    if (!action.Advance(m_creature, elapsedMs)) action.running = false;
}

void CObjectAction::Tick(uint32_t elapsedMs) {
    if (CAction* action = m_current.get()) {  // a handler may end it at any of these points
        if (!action->initialised) _ActionInit(*action);
        if (action->running) _ActionTick(*action, elapsedMs);
        // If a handler has replaced the action, m_current is already the new one and must not be
        // ended in its place.
        if (!action->running && m_current.get() == action) _ActionUninit();
    }
    // Only now is nothing in this function using the old action any more.
    m_ended.clear();
    // Comes last, so a reaction released by the time limit begins in the next tick.
    if (m_cached && GetLocalMSecond() - m_cachedAt > kLongestWait) _SetAction(std::move(m_cached));
}

void CObjectAction::Destroy() {
    _ActionUninit();
    // A waiting reaction never became current, so it goes without an end being announced.
    m_cached.reset();
}

// Writes the current action, or reads one and starts it. A type of ACT_None is the whole message,
// and reading it leaves the current action alone. The id that Create assigns is overwritten by the
// one in the packet.
bool CObjectAction::Serialize(qo_lib::QoPacket& packet) {
    uint8_t type = GetCurActionType();
    packet << type;
    if (!ACTION_CHECK(!packet.IsError(), "!(pPacket->IsError())")) return false;
    if (type == ACT_None) return true;
    if (packet.IsWritting()) return m_current->Serialize(packet);

    std::unique_ptr<CAction> action = Create(static_cast<EAction>(type), 0);
    if (!action || !action->Serialize(packet)) return false;
    if (action->IsHitReaction()) return Cache(std::move(action)) != nullptr;
    // The end that decides has allowed this action, even if the creature still seems to be busy here for a moment.
    if (m_creature.FollowsServer() && !m_creature.IsDead()) return Replace(std::move(action)) != nullptr;
    return ACTION_CHECK(_SetAction(std::move(action)), "pRetNewAction");
}
