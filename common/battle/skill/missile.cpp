// How a missile flies, and how the skill container keeps its owner's missiles.

#include "common/battle/skill/missile.h"

#include <algorithm>
#include <bitset>
#include <cmath>

#include "common/battle/skill/skill_container.h"
#include "common/battle/skill/skill_system.h"
#include "common/expr/game_expression.h"
#include "common/model/creature/creature.h"
#include "common/world/game_host.h"
#include "common/world/world.h"
#include "qo_lib/packet.h"

namespace {

// The age in milliseconds after which AdvanceFly deletes a missile in whatever state, so a
// straight one that hits nothing doesn't fly on forever.
constexpr uint32_t kLongestLife = 5000;
constexpr uint32_t kLingerTime = 3000;  // kept for the display after the missile's end
constexpr int kMaxCandidates = 20;
constexpr float kFarthestVictim = 9999;

// Calls the function in the order of the ids, whatever the calls add or delete.
template <class Missiles, class Visit>
void ForEachMissile(const Missiles& missiles, Visit visit) {
    // The id is copied first, because the visit may delete the missile. A missile added with a
    // higher id still gets its turn in this pass, one with a lower id doesn't.
    for (auto next = missiles.begin(); next != missiles.end();) {
        const uint8_t id = next->first;
        visit(*next->second);
        next = missiles.upper_bound(id);
    }
}

}  // namespace

bool SFlyInstance::Serialize(qo_lib::QoPacket& packet) {
    auto skillId = static_cast<uint16_t>(skillClass ? skillClass->id : 0);
    // startTime is by the local clock, so the age is sent in its place. Started at 1000 and sent
    // at 1300, it is 300, and a reader whose clock shows 9000 sets startTime to 8700.
    auto age = static_cast<uint16_t>(GetLocalMSecond() - startTime);
    packet << id << x << actionId << targetX << maxHits << releaseKind << skillId << age;
    if (packet.IsReading()) {
        skillClass = SkillSystem_Shared() ? SkillSystem_Shared()->GetSkillClass(skillId) : nullptr;
        startTime = GetLocalMSecond() - age;
    }
    return !packet.IsError();
}

void SFlyInstance::Tick(uint32_t elapsedMs) {
    if (state != kFlying || !owner || !owner->GetMap()) return;
    const SMissileParam& missile = skillClass->param.missile;
    // A speed of 10 with a bonus of 50 gives 15 a second, so 200 ms make a step of 3.
    const float step =
        static_cast<float>(speedBonus + 100) * missile.speed / 100 * static_cast<float>(elapsedMs) / 1000;
    if (missile.type == kMissileStraight) FlyStraight(step);
    if (missile.type == kMissileToPoint) FlyToPoint(step);
}

void SFlyInstance::FlyStraight(float step) {
    // The target moves along with the missile, which keeps the direction: from x 0, target 10 and
    // step 3 they go to 3 and 13.
    const float move = targetX - x > 0 ? step : -step;
    targetX += move;
    // The search comes before x changes, since FindVictim measures from x and so picks the
    // creature nearest to where the step began.
    const CGameCreature* victim = FindVictim(x + move, step);
    x += move;
    if (!victim) return;
    hitIds.push_back(victim->GetObjId());
    OnHit(SGameTarget::Of(victim));
    if (static_cast<int32_t>(hitIds.size()) >= maxHits) state = kArrived;
}

CGameCreature* SFlyInstance::FindVictim(float newX, float step) const {
    const SReleaseParam& param = skillClass->param;
    CGameCreature& caster = *owner;
    CGameCreature* victim = nullptr;
    float nearest = kFarthestVictim;
    for (const uint32_t candidateId : STargetList::Around(caster, newX, Truncate(step), false, kMaxCandidates)) {
        CGameCreature* candidate = World()->FindCreature(candidateId);
        if (!candidate || !CReleaseAction::CheckTargetCreBenefit(caster, *candidate, param.benefit)) continue;
        if (std::find(hitIds.begin(), hitIds.end(), candidateId) != hitIds.end()) continue;
        SExprContent content(&caster);
        content.target = candidate;
        const float distance = std::fabs(candidate->position.x - x);
        // The negated comparison also rejects a NaN distance, and of two equal distances the first
        // candidate wins.
        if (!GameExpr()->GetExprListBool(param.targetConditions, content) || !(distance < nearest)) continue;
        victim = candidate;
        nearest = distance;
    }
    return victim;
}

void SFlyInstance::FlyToPoint(float step) {
    const float way = targetX - x;
    // A step equal to the way still counts as flight, so that landing is reported on the next
    // tick. With 2 left and a step of 3, x is set to the target and doesn't overshoot.
    if (!qo_lib::IsZero(way) && step <= std::fabs(way)) {
        x += way > 0 ? step : -step;
        return;
    }
    x = targetX;
    OnHit(SGameTarget::At(targetX));
    state = kArrived;
}

void SFlyInstance::OnHit(const SGameTarget& target) {
    Broadcast(EVENT_FLY_HIT, this, &target);
}

bool CSkillContainer::AddFly(std::unique_ptr<SFlyInstance> missile) {
    if (!missile || !missile->skillClass || FindFly(missile->id)) return false;
    SFlyInstance& added = *missile;
    m_missiles.emplace(added.id, std::move(missile));
    OnAddFly(added);
    return true;
}

void CSkillContainer::OnAddFly(SFlyInstance& missile) {
    missile.owner = m_owner;
    Broadcast(EVENT_FLY_ADDED, m_owner, &missile);
}

SFlyInstance* CSkillContainer::FindFly(uint8_t id) const {
    const auto found = m_missiles.find(id);
    return found == m_missiles.end() ? nullptr : found->second.get();
}

void CSkillContainer::OnFlyEnd(SFlyInstance& missile) {
    if (missile.endReported) return;
    // An arrived missile reports its end here before DelFly calls this again. The flag is set
    // before the event, so a listener that deletes the missile doesn't cause a second one.
    missile.endReported = true;
    Broadcast(EVENT_FLY_END, m_owner, &missile);
}

void CSkillContainer::DelFly(uint8_t id) {
    SFlyInstance* missile = FindFly(id);
    if (!missile || missile->leaving) return;
    missile->leaving = true;
    OnFlyEnd(*missile);
    OnBeforeDelFly(*missile);
    // The object is kept, because a hit listener may delete the missile while its own Tick is
    // still running.
    m_spentMissiles.push_back(std::move(m_missiles.extract(id).mapped()));
}

void CSkillContainer::OnBeforeDelFly(SFlyInstance& missile) {
    Broadcast(EVENT_FLY_DEL, m_owner, &missile);
    missile.owner = nullptr;
}

void CSkillContainer::ClearFly() {
    ForEachMissile(m_missiles, [this](const SFlyInstance& missile) { DelFly(missile.id); });
}

void CSkillContainer::TickFly(uint32_t elapsedMs) {
    std::bitset<UINT8_MAX + 1> due;
    ForEachMissile(m_missiles, [&](SFlyInstance& missile) {
        // Only missiles marked before their turn in this tick are deleted in it. One that
        // AdvanceFly marks now stays until the next tick.
        due[missile.id] = missile.state == SFlyInstance::kToDelete;
        if (!due[missile.id]) AdvanceFly(missile, elapsedMs);
    });
    ForEachMissile(m_missiles, [&](const SFlyInstance& missile) {
        if (due[missile.id]) DelFly(missile.id);
    });
}

void CSkillContainer::AdvanceFly(SFlyInstance& missile, uint32_t elapsedMs) {
    const uint32_t now = GetLocalMSecond();
    if (missile.startTime + kLongestLife < now) {
        missile.deleteMode = SFlyInstance::kDeleteAtOnce;
        missile.state = SFlyInstance::kToDelete;
        return;
    }
    missile.Tick(elapsedMs);
    if (missile.state == SFlyInstance::kArrived) {
        missile.state = SFlyInstance::kEnded;
        // A landing at 20000 gives 23000, and the first tick after that marks the missile for
        // deletion, unless the age limit comes first.
        missile.removalTime = now + kLingerTime;
        OnFlyEnd(missile);
    }
    if (missile.removalTime && missile.removalTime < now) missile.state = SFlyInstance::kToDelete;
}
