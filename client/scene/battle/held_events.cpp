/*
 * Holds back what the battle rules have already decided and shows it in step with the figures'
 * moves. The Add methods store an event with its time under a creature's id, or show it at once
 * when it has no blow to wait for. OnAction releases a target's damages, buffs and death when a
 * blow lands, and OnFly releases the missiles of an attacker's action. _CacheTick must be called
 * regularly, because it releases the events for which no blow came.
 */
#include "client/scene/battle/held_events.h"

#include <algorithm>
#include <utility>

#include "client/scene/battle/damage_numbers.h"
#include "client/scene/battle/display_action.h"
#include "client/scene/battle/display_npc.h"
#include "client/scene/battle/map_scene.h"
#include "client/scene/battle/track_missile.h"
#include "common/battle/skill/effect.h"
#include "common/battle/skill/skill_container.h"
#include "common/battle/skill/skill_system.h"
#include "common/model/creature/action.h"
#include "common/model/creature/npc.h"
#include "common/world/game_host.h"
#include "qo_lib/time.h"

namespace {

constexpr uint32_t kLongestWait = 500;

// Takes the elements that pass the test out of the list; the others stay in order.
template <class T, class Test>
std::vector<T> TakeOut(std::vector<T>& list, Test test) {
    // The elements that stay go to the front, hence the negated test. Both groups keep their
    // order, so events are shown in the sequence in which they came.
    const auto first = std::stable_partition(list.begin(), list.end(), [&](const T& one) { return !test(one); });
    std::vector<T> taken(std::make_move_iterator(first), std::make_move_iterator(list.end()));
    list.erase(first, list.end());
    return taken;
}

// The map's keys one after the other, whatever is done to the map in between.
template <class Map, class Visit>
void ForEachKey(Map& map, Visit visit) {
    for (auto at = map.begin(); at != map.end();) {
        // A copy, because the visit may erase the entry. No iterator is kept across the call;
        // upper_bound searches anew. With the keys 3, 5 and 9, a visit to 3 that erases 3 and 5 is
        // followed by 9.
        const uint32_t key = at->first;
        visit(key);
        at = map.upper_bound(key);
    }
}

// While a figure leads, its skill damages and missiles are shown as they come instead of being
// held.
bool Leads(const CDisplayNpc& figure) {
    return figure.GetCurActionType() == ACT_Lead;
}

}  // namespace

bool CHeldEvents::IsLate(uint32_t time) {
    // After exactly 500 milliseconds an event still waits; after 501 it is late.
    return qo_lib::QoTime::Elapsed(time, GetLocalMSecond()) > kLongestWait;
}

void CHeldEvents::AddDamages(CGameCreature& attacker, const DamageList& damages) {
    const uint32_t attackerId = attacker.GetObjId();
    // A copy, so that the loop doesn't depend on the caller's list while damages are being shown.
    for (const SDamageData& damage : DamageList(damages)) {
        // Looked up for each damage, since showing the one before may have removed the attacker's
        // figure.
        const CDisplayNpc* source = m_scene.FindCreature(attackerId);
        if (!source) return;
        const SDamageDataEvent event{attackerId, damage, GetLocalMSecond()};
        if (damage.GetFlyId()) {
            if (CTrackMissile* missile = m_scene.FindMissile(attackerId, damage.GetFlyId())) {
                // The missile is already on the screen and takes the damage along.
                missile->Carry(event);
                continue;
            }
            std::vector<SFlyEvent>& flies = m_flies[attackerId];
            const auto fly = std::find_if(flies.begin(), flies.end(),
                                          [&](const SFlyEvent& held) { return held.id == damage.GetFlyId(); });
            if (fly != flies.end()) {
                // The missile itself is still held, so the damage joins it and is handed over when
                // the missile is shown.
                fly->damages.push_back(event);
                continue;
            }
        } else if (damage.GetReason() == kDamageBySkill && !Leads(*source)) {
            m_damages[damage.creatureId].push_back(event);
            continue;
        }

        // Three kinds get here: damage of a missile that is neither on the screen nor held, damage
        // that no skill caused, and skill damage of an attacker who leads. Only the last also
        // makes the target react below, because no later OnAction will find it among the held
        // damages.
        ShowDamage(m_scene, event);
        if (damage.GetFlyId() || damage.GetReason() != kDamageBySkill) continue;
        // Searched again, because ShowDamage may have ended the attacker's figure or its action.
        source = m_scene.FindCreature(attackerId);
        const CDisplayAction* lead = source ? source->GetAction() : nullptr;
        CDisplayNpc* target = m_scene.FindCreature(damage.creatureId);
        if (!lead || !target) continue;
        target->OnAction(attackerId, lead->GetReleaseParam(),
                         {damage.creatureId, damage.Has(SDamageData::kHit), lead->GetActionId()});
    }
}

void CHeldEvents::OnAction(uint32_t attackerId, const SReleaseParam& param, const SActionResult& result) {
    if (!m_scene.FindCreature(result.targetId)) return;
    SActionResult shown = result;
    if (const auto held = m_damages.find(result.targetId); held != m_damages.end()) {
        const auto isItsOwn = [&](const SDamageDataEvent& event) {
            // Both must match. If two attackers strike the same target, the damages of the second
            // stay for the second blow.
            return event.attackerId == attackerId && event.damage.GetActionId() == result.actionId;
        };
        for (const SDamageDataEvent& event : TakeOut(held->second, isItsOwn)) {
            // A held damage overrides what the caller said about the hit. With several damages the
            // last one decides; with none the caller's value stays.
            shown.hit = event.damage.Has(SDamageData::kHit);
            ShowDamage(m_scene, event);
        }
    }
    if (CDisplayNpc* target = m_scene.FindCreature(result.targetId)) target->OnAction(attackerId, &param, shown);
    ShowBuffs(result.targetId);
    ShowDeath(result.targetId);
}

// Damages of a missile never enter m_damages, since the missile carries them. So its impact
// releases only the death and the buffs, and the target reacts as hit.
void CHeldEvents::_TestSkillFlyDie(uint32_t targetId, uint32_t attackerId, const SReleaseParam& param) {
    ShowDeath(targetId);
    ShowBuffs(targetId);
    if (CDisplayNpc* target = m_scene.FindCreature(targetId)) target->OnAction(attackerId, &param, {0, true, 0});
}

void CHeldEvents::AddDeath(CGameCreature& dead, CGameCreature* killer, bool atOnce) {
    const uint32_t id = dead.GetObjId();
    // A second report of the same death changes nothing: the first killer and time stay, so the
    // wait isn't prolonged. The id 0 means that there is no killer.
    m_deaths.try_emplace(id, SDieEvent{killer ? killer->GetObjId() : 0, GetLocalMSecond()});
    if (atOnce || !killer || killer->Action().GetCurActionType() == ACT_Lead) ShowDeath(id);
}

void CHeldEvents::ShowDeath(uint32_t creatureId) {
    const auto held = m_deaths.find(creatureId);
    if (held == m_deaths.end()) return;
    // Copied, because the erase ends the entry. The entry goes before Die() runs, so the death
    // can't be shown twice, and it goes even if no figure is left.
    const uint32_t killerId = held->second.killerId;
    m_deaths.erase(held);
    CDisplayNpc* figure = m_scene.FindCreature(creatureId);
    if (!figure) return;
    figure->Die();
    ShowKill(m_scene, killerId);
}

void CHeldEvents::AddBuff(uint32_t creatureId, const CEffectInstance& effect, bool waits) {
    if (!waits) return ShowBuff(creatureId, effect.id);
    // An older entry of the same effect is removed first, so the effect is held only once and its
    // wait starts anew.
    DropBuff(creatureId, effect.id);
    m_buffs[creatureId].push_back({effect.id, GetLocalMSecond()});
}

void CHeldEvents::DropBuff(uint32_t creatureId, uint32_t effectId) {
    const auto held = m_buffs.find(creatureId);
    if (held == m_buffs.end()) return;
    TakeOut(held->second, [effectId](const SEffectEvent& event) { return event.effectId == effectId; });
}

void CHeldEvents::ShowBuffs(uint32_t creatureId) {
    const auto held = m_buffs.find(creatureId);
    if (held == m_buffs.end()) return;
    // The exchange leaves an empty list behind. A buff that is added while these are shown waits
    // there and doesn't disturb the loop.
    for (const SEffectEvent& event : std::exchange(held->second, {})) ShowBuff(creatureId, event.effectId);
}

void CHeldEvents::ShowBuff(uint32_t creatureId, uint32_t effectId) const {
    CDisplayNpc* figure = m_scene.FindCreature(creatureId);
    const CEffectClass* effect = SkillSystem_Shared()->GetEffectClass(effectId);
    if (figure && effect) figure->OnBuffer(*effect);
}

void CHeldEvents::AddFly(CGameCreature& owner, const SFlyInstance& fly) {
    const CDisplayNpc* figure = m_scene.FindCreature(owner.GetObjId());
    if (!figure) return;
    // Without a skill's pose to wait for, the missile flies at once. It starts with no damages;
    // AddDamages gives it those that follow.
    if (fly.releaseKind != kReleaseSkill || Leads(*figure)) return m_scene._SkillFlyShow(fly, {});
    m_flies[owner.GetObjId()].push_back({fly.id, GetLocalMSecond(), {}});
}

void CHeldEvents::ReleaseFly(uint32_t ownerId, const SFlyInstance& fly) {
    const auto held = m_flies.find(ownerId);
    if (held == m_flies.end()) return;
    for (const SFlyEvent& event : TakeOut(held->second, [&](const SFlyEvent& one) { return one.id == fly.id; })) {
        m_scene._SkillFlyShow(fly, event.damages);
    }
}

// Shows the owner's missiles that are due, and drops those that the model doesn't know any more.
template <class Test>
void CHeldEvents::ShowFlies(uint32_t ownerId, Test isDue) {
    const auto held = m_flies.find(ownerId);
    const CGameNpc* owner = FindNpc(ownerId);
    if (held == m_flies.end() || !owner) return;
    const auto isOver = [&](const SFlyEvent& event) {
        const SFlyInstance* fly = owner->Skills().FindFly(event.id);
        return !fly || isDue(*fly, event);
    };
    for (const SFlyEvent& event : TakeOut(held->second, isOver)) {
        // Searched a second time, since showing one missile may make the model delete the next.
        if (const SFlyInstance* fly = owner->Skills().FindFly(event.id)) {
            m_scene._SkillFlyShow(*fly, event.damages);
        }
    }
}

void CHeldEvents::OnFly(uint32_t attackerId, uint8_t actionId) {
    ShowFlies(attackerId, [actionId](const SFlyInstance& fly, const SFlyEvent&) { return fly.actionId == actionId; });
}

void CHeldEvents::_CacheTick() {
    ForEachKey(m_damages, [this](uint32_t id) {
        // Without a figure the damages are dropped. Erasing is allowed here because ForEachKey
        // holds no iterator during the visit.
        if (!m_scene.FindCreature(id)) return void(m_damages.erase(id));
        const auto isLate = [](const SDamageDataEvent& event) { return IsLate(event.time); };
        for (const SDamageDataEvent& event : TakeOut(m_damages[id], isLate)) ShowDamage(m_scene, event);
    });
    ForEachKey(m_deaths, [this](uint32_t id) {
        // This needs no test for the figure, as ShowDeath removes the entry in either case.
        if (IsLate(m_deaths[id].time)) ShowDeath(id);
    });
    ForEachKey(m_buffs, [this](uint32_t id) {
        if (!m_scene.FindCreature(id)) return void(m_buffs.erase(id));
        const auto isLate = [](const SEffectEvent& event) { return IsLate(event.time); };
        for (const SEffectEvent& event : TakeOut(m_buffs[id], isLate)) ShowBuff(id, event.effectId);
    });
    ForEachKey(m_flies, [this](uint32_t id) {
        if (!m_scene.FindCreature(id)) return void(m_flies.erase(id));
        ShowFlies(id, [](const SFlyInstance&, const SFlyEvent& event) { return IsLate(event.time); });
    });
}
