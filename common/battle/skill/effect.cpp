/*
 * Keeps the effects of one creature from adding to removal. A new effect must hold its own against
 * those of its type, then gets a rising place number and runs its add list. Tick advances each
 * release, runs the lists of triggers recorded since the last tick and takes out what has ended.
 * The lists can call back into the container meanwhile, so loops go by place number, and removed
 * effects are parked in m_removed until the next Tick. Reading an appearance packet brings the
 * held effects in line with the told ones.
 */
#include "common/battle/skill/effect.h"

#include <algorithm>
#include <utility>

#include "common/battle/release/damage_collector.h"
#include "common/battle/skill/skill_system.h"
#include "common/expr/game_expression.h"
#include "common/model/creature/creature.h"
#include "common/world/world.h"
#include "qo_lib/packet.h"

QO_DEFINE_CLASS(CEffectInstance, qo_lib::QoObject, 0)
QO_DEFINE_CLASS(CEffectContainer, qo_lib::QoObject, 0)

namespace {

// The flags byte goes first and tells the reader which optional fields follow. With params {5, 0}
// and no time or triggers it is 1, and the packet holds 1, the id and 5.
enum WireFlag : uint8_t { kHasParam0 = 1, kHasParam1 = 2, kHasTime = 4, kHasTriggers = 8 };

void Stop(CEffectInstance& effect, EReleaseResult result) {
    if (effect.release) effect.release->Stop(result);
}

}  // namespace

void CEffectInstance::Reset() {
    id = 0;
    params = {};
    release.reset();
    remainingTime = casterId = 0;
    remainingTriggers = casterLevel = 0;
    m_class.reset();
}

void CEffectInstance::Tick(uint32_t elapsedMs) {
    if (release) release->Tick(elapsedMs);
}

bool CEffectInstance::Serialize(qo_lib::QoPacket& packet) {
    return SerializeFields(packet, true);
}

bool CEffectInstance::SerializeAppearance(qo_lib::QoPacket& packet) {
    return SerializeFields(packet, false);
}

bool CEffectInstance::SerializeFields(qo_lib::QoPacket& packet, bool withProgress) {
    const uint32_t duration = release ? release->GetLoadingTime() : 0;
    // The min keeps the unsigned subtraction from wrapping: 5000 ms with 1200 run leaves 3800,
    // with 6000 run it leaves 0.
    uint32_t timeLeft = duration ? duration - std::min(duration, release->GetStateRunTime()) : 0;
    uint8_t flags = (params[0] ? kHasParam0 : 0) | (params[1] ? kHasParam1 : 0);
    if (withProgress) flags |= (duration ? kHasTime : 0) | (remainingTriggers > 0 ? kHasTriggers : 0);

    packet << flags << id;
    if (flags & kHasParam0) packet << params[0];
    if (flags & kHasParam1) packet << params[1];
    // Both choices are non-const uint32_t variables, so the conditional is an lvalue and a read
    // stores its result in remainingTime.
    if (flags & kHasTime) packet << (packet.IsReading() ? remainingTime : timeLeft);
    if (flags & kHasTriggers) packet << remainingTriggers;
    if (packet.IsReading() && SkillSystem_Shared()) m_class = SkillSystem_Shared()->ShareEffectClass(id);
    return !packet.IsError();
}

CEffectContainer::~CEffectContainer() {
    if (!m_effects.empty()) qo_lib::qoLog().Error("[CEffectContainer::~CEffectContainer] 未显式调用Destroy");
}

template <class Test>
CEffectInstance* CEffectContainer::FindIf(Test test) const {
    for (const auto& effect : m_effects) {
        if (test(*effect)) return effect.get();
    }
    return nullptr;
}

// Calls the function for the effects that exist at its start and still exist when their turn comes, whatever the calls
// add or remove.
template <class Visit>
void CEffectContainer::ForEachEffect(Visit visit) {
    const uint64_t last = m_lastPlace;
    uint64_t visited = 0;
    // The search starts anew each time, since a call may have shifted the vector. With places 3, 5
    // and 8, if the visit of 3 removes 5 and adds 9, the next is 8, and 9 lies past last, so the
    // loop ends.
    const auto isNext = [&](const CEffectInstance& effect) {
        return effect.m_place > visited && effect.m_place <= last;
    };
    while (CEffectInstance* effect = FindIf(isNext)) {
        visited = effect->m_place;
        visit(*effect);
    }
}

CEffectInstance* CEffectContainer::FindEffect(uint32_t id) const {
    return FindIf([id](const CEffectInstance& effect) { return effect.id == id; });
}

CEffectInstance* CEffectContainer::FindFirstEffectByType(int type) const {
    return FindIf([type](const CEffectInstance& effect) { return effect.m_class->type == type; });
}

CEffectInstance* CEffectContainer::FindEffectBySpecial(int special) const {
    return FindIf([special](const CEffectInstance& effect) { return effect.m_class->param.special == special; });
}

SExprContent CEffectContainer::MakeContent(CEffectInstance& effect) const {
    SExprContent content(m_holder);
    content.effect = &effect;
    return content;
}

// Adding.

bool CEffectContainer::AddEffect(uint32_t id, CGameCreature* caster, int paramCount, uint32_t param0, uint32_t param1,
                                 EDamageReason reason, bool check) {
    const CGsSkill* system = SkillSystem_Shared();
    return system && AddEffect(system->CreateEffect(id, caster, paramCount, param0, param1), reason, check);
}

bool CEffectContainer::AddEffect(std::unique_ptr<CEffectInstance> effect, EDamageReason reason, bool check) {
    // A null class is refused here, because the lookups and lists read m_class without a check.
    // m_closed is set while RemoveAll empties the container.
    if (!effect || !effect->m_class || effect->release || m_closed) return false;
    if (check && !CheckAddEffect(*effect, World()->FindCreature(effect->casterId))) return false;
    bool replaced = false;
    const CMap* const map = m_holder->GetMap();  // an end list may remove the holder from the map
    if (!MakeRoomFor(*effect->m_class, replaced) || m_holder->GetMap() != map) return false;
    // An effect with the same id can still be here, for instance because its class doesn't
    // overlay. It stays as it is, and the new instance is destroyed.
    if (FindEffect(effect->id)) return true;

    effect->m_place = ++m_lastPlace;
    OnAddEffect(*m_effects.emplace_back(std::move(effect)), reason, replaced);
    return true;
}

bool CEffectContainer::CheckAddEffect(const CEffectInstance& effect, CGameCreature* caster) const {
    SExprContent content(m_holder);
    content.self = caster;
    return effect.m_class && GameExpr()->GetExprListBool(effect.m_class->addConditions, content);
}

bool CEffectContainer::MakeRoomFor(const CEffectClass& row, bool& replaced) {
    if (row.type == 0 || !row.overlays) return true;
    const auto isRival = [&row](const CEffectInstance& held) { return held.m_class->type == row.type; };
    // This is settled before anything is removed, so a refusal leaves the held effects untouched.
    // A new level 3 fails against a held 4 but replaces a held 2 or 3.
    if (FindIf([&](const CEffectInstance& held) { return isRival(held) && held.m_class->level > row.level; })) {
        return false;
    }
    ForEachEffect([&](CEffectInstance& held) {
        if (!isRival(held)) return;
        // An effect with the same id goes silently, without end list or removal event, and the
        // added event then carries replaced as true.
        replaced = replaced || held.id == row.id;
        _RealRemoveEffect(held, kResultCompleted, replaced);
    });
    return true;
}

void CEffectContainer::OnAddEffect(CEffectInstance& effect, EDamageReason reason, bool replaced) {
    GameExpr()->ExecuteExprList(effect.m_class->addAction, MakeContent(effect));
    if (!effect.m_leaving) Broadcast(EVENT_SKILL_EFFECT_ADDED, m_holder, &effect, reason, replaced);
}

// Removing.

void CEffectContainer::_RealRemoveEffect(CEffectInstance& effect, EReleaseResult result, bool silently) {
    // Stopping or the end list may ask for the same removal again. The inner call returns here, so
    // the end list and the event run once.
    if (std::exchange(effect.m_leaving, true)) return;
    Stop(effect, result);
    if (!silently) OnBeforeRemoveEffect(effect);

    // The place is looked up only now, because the end list may have changed the vector and made
    // an earlier iterator invalid.
    const auto place =
        std::find_if(m_effects.begin(), m_effects.end(), [&effect](const auto& held) { return held.get() == &effect; });
    // Callers up the stack may still hold references to the effect, so it changes owner instead of
    // being destroyed.
    m_removed.push_back(std::move(*place));
    m_effects.erase(place);
    if (!silently) OnAfterRemoveEffect(effect.id);
}

void CEffectContainer::OnBeforeRemoveEffect(CEffectInstance& effect) {
    GameExpr()->ExecuteExprList(effect.m_class->endAction, MakeContent(effect));
}

void CEffectContainer::OnAfterRemoveEffect(uint32_t id) {
    Broadcast(EVENT_SKILL_EFFECT_REMOVED, m_holder, id);
}

bool CEffectContainer::RemoveEffect(uint32_t id, EReleaseResult result, bool remove) {
    CEffectInstance* effect = FindEffect(id);
    if (!effect) return false;
    if (remove) {
        _RealRemoveEffect(*effect, result);
    } else {
        Stop(*effect, result);
    }
    return true;
}

template <class Test>
void CEffectContainer::CancelIf(Test test) {
    ForEachEffect([&test](CEffectInstance& effect) {
        if (test(effect)) Stop(effect, kResultCancelled);
    });
}

bool CEffectContainer::RemoveSpecialEffects(int special) {
    // 0 stands for no special, so it would match every effect without one. Otherwise the result is
    // true even when nothing matched.
    if (special == 0) return false;
    CancelIf([special](const CEffectInstance& effect) { return effect.m_class->param.special == special; });
    return true;
}

bool CEffectContainer::RemoveEffectsByCreature(uint32_t casterId) {
    if (casterId == 0) return false;
    CancelIf([casterId](const CEffectInstance& effect) { return effect.casterId == casterId; });
    return true;
}

void CEffectContainer::StopEffectsThat(bool CEffectClass::*rule) {
    CancelIf([rule](const CEffectInstance& effect) { return *effect.m_class.*rule; });
}

void CEffectContainer::EndAllEffects() {
    RemoveAll(true);
}

void CEffectContainer::ClearEffect(bool remove) {
    if (remove) return RemoveAll(false);
    CancelIf([](const CEffectInstance&) { return true; });
}

// Effects that their end lists add are refused. Otherwise they would be left over.
void CEffectContainer::RemoveAll(bool takeBack) {
    // The old value is put back at the end, so a nested call from an end list doesn't reopen the
    // container while the outer call is still emptying it.
    const bool wasClosed = std::exchange(m_closed, true);
    ForEachEffect([&](CEffectInstance& effect) {
        // This has to precede the stop in _RealRemoveEffect, which would otherwise undo the
        // temporary statements.
        if (effect.release && !takeBack) effect.release->SetApply(false);
        _RealRemoveEffect(effect, kResultCancelled);
    });
    m_closed = wasClosed;
    m_triggers = {};
}

void CEffectContainer::ClearBattleEffect() {
    ForEachEffect([this](CEffectInstance& effect) {
        if (effect.m_class->endsWithBattle) _RealRemoveEffect(effect, kResultCancelled);
    });
}

void CEffectContainer::DeleteGarbageEffects() {
    ForEachEffect([this](CEffectInstance& effect) {
        if (!effect.release || effect.release->IsEnded()) _RealRemoveEffect(effect, kResultCompleted);
    });
}

// Time and triggers.

void CEffectContainer::Tick(uint32_t elapsedMs) {
    m_removed.clear();
    // Taking the whole batch lets each effect see the same triggers. A trigger that a list fires
    // during this tick waits for the next one.
    const Triggers triggers = std::exchange(m_triggers, {});
    ForEachEffect([&](CEffectInstance& effect) {
        effect.Tick(elapsedMs);
        if (effect.remainingTriggers > 0) RunTriggers(effect, triggers);
    });
    // A second pass also catches effects that another effect's list has stopped in the first one,
    // whichever of the two came first.
    ForEachEffect([this](CEffectInstance& effect) {
        if (effect.release && effect.release->IsEnded()) _RealRemoveEffect(effect, kResultCompleted);
    });
}

void CEffectContainer::FireTrigger(ETrigger trigger, uint32_t otherId, int32_t value) {
    // There is one slot for each trigger, so a later event overwrites an earlier one: attacks with
    // the values 30 and 50 before a tick lead to one run with 50.
    m_triggers[trigger] = {true, otherId, value};
}

void CEffectContainer::RunTriggers(CEffectInstance& effect, const Triggers& triggers) {
    m_triggerDamages.clear();
    for (int slot = 0; slot < kTriggerCount; ++slot) {
        if (!triggers[slot].fired) continue;
        const CDamageCollector collector(m_triggerDamages);
        m_triggerValue = triggers[slot].value;
        RunTrigger(effect, effect.m_class->selfTriggers[slot], m_holder);
        RunTrigger(effect, effect.m_class->targetTriggers[slot], World()->FindCreature(triggers[slot].otherId));
        m_triggerValue = 0;
    }
    if (!m_triggerDamages.empty()) Broadcast(EVENT_RELEASE_DAMAGELIST, kReleaseEffect, m_holder, &m_triggerDamages);
    if (effect.remainingTriggers < 1) Stop(effect, kResultCompleted);
}

void CEffectContainer::RunTrigger(CEffectInstance& effect, const ExprList& list, CGameCreature* target) {
    // IsRunning is asked for each list, because the list before may have stopped the effect. It
    // also ensures that there is a release to use below.
    if (list.empty() || !target || target->GetMap() != m_holder->GetMap() || !effect.IsRunning()) return;
    const CEffectClass& row = *effect.m_class;
    const bool missed = qo_lib::GetProb(CReleaseAction::GetValue_MissRate(row.param, nullptr, MakeContent(effect)));
    if (!missed) GameExpr()->ExecuteExprList(list, effect.release->MakeContent(target));
    if (!missed || row.triggerCountsMiss) --effect.remainingTriggers;
}

bool CEffectContainer::SetResist(int kind, float chance) {
    if (kind < 0 || kind > kResistAll) return false;
    m_resists[kind] = chance;
    return true;
}

float CEffectContainer::GetResistChance(int kind) const {
    // kResistAll isn't counted twice: with 0.1 for all and 0.2 for kind 3, kind 3 gives 0.3 and
    // kind 100 gives 0.1.
    return m_resists[kResistAll] + (kind >= 0 && kind < kResistAll ? m_resists[kind] : 0);
}

// What other players see.

bool CEffectContainer::SerializeAppearance(qo_lib::QoPacket& packet) {
    if (packet.IsReading()) return ReadAppearance(packet);
    auto count = static_cast<uint8_t>(std::min<size_t>(m_effects.size(), UINT8_MAX));
    packet << count;
    for (int i = 0; i < count; ++i) m_effects[i]->SerializeAppearance(packet);
    return !packet.IsError();
}

bool CEffectContainer::ReadAppearance(qo_lib::QoPacket& in) {
    const CGsSkill* system = SkillSystem_Shared();
    uint8_t count = 0;
    in << count;
    // Everything is decoded before anything changes, so a damaged packet or an effect that can't
    // be created leaves the container as it was.
    std::vector<std::unique_ptr<CEffectInstance>> told(count);
    for (auto& effect : told) effect = system ? system->CreateEffectFromMemPacket(in) : nullptr;
    if (in.IsError() || std::count(told.begin(), told.end(), nullptr) > 0) return false;

    std::vector<uint16_t> ids;
    for (auto& effect : told) {
        ids.push_back(effect->id);
        if (!FindEffect(effect->id)) AddEffect(std::move(effect), kDamageBySkill, false);
    }
    // Removes what wasn't told, so a count of 0 clears everything. Effects that the add lists of
    // the told ones brought in go too.
    ForEachEffect([&](CEffectInstance& effect) {
        if (std::find(ids.begin(), ids.end(), effect.id) == ids.end()) _RealRemoveEffect(effect, kResultCompleted);
    });
    return true;
}
