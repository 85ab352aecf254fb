// The kinds of action: what each does to its creature, and how it is sent.

#include "common/model/creature/action.h"

#include <algorithm>
#include <cmath>

#include "common/battle/release/release_action.h"
#include "common/battle/skill/skill.h"
#include "common/battle/skill/skill_system.h"
#include "common/model/creature/action_errors.h"
#include "common/model/creature/creature.h"
#include "common/world/world.h"
#include "qo_lib/packet.h"

using qo_lib::QoPacket;

namespace {

// SetDirection takes an x to look at, so a bare direction is turned into a point well ahead: from
// x 200 with direction -1 that is -800.
constexpr float kFarAhead = 1000;
constexpr uint32_t kTurnInterval = 512;
constexpr uint32_t kFlinchTime = 300;
// In units per square millisecond, to match speeds in units per millisecond.
constexpr float kSlideDeceleration = 0.00128f;

bool IsOnMap(const CGameCreature& creature) {
    return ACTION_CHECK(creature.GetMap(), "m_pGameCre->m_pMap");
}

bool IsSound(const QoPacket& packet) {
    return ACTION_CHECK(!packet.IsError(), "!(pPacket->IsError())");
}

}  // namespace

// The same code reads and writes, since the packet's << works both ways. The order of the fields
// is therefore the format, and both ends must agree on it. The type isn't included: the holder
// handles it first, because a reader needs it to create the right class.
bool CAction::Serialize(QoPacket& packet) {
    packet << id;
    SerializeFields(packet);
    return IsSound(packet);
}

void CActionMoveTo::SerializeFields(QoPacket& packet) {
    packet << direction << hasTarget << targetX;
}

void CActionMoveTo::FaceAhead(CGameCreature& creature) const {
    creature.SetDirection(creature.position.x + direction * kFarAhead);
}

bool CActionMoveTo::Begin(CGameCreature& creature) {
    if (!IsOnMap(creature)) return false;
    FaceAhead(creature);
    return true;
}

// Without a target the creature walks on until something else ends the action. With one, a step
// longer than the remaining way lands exactly on the target: from 100 to 103 with a step of 4 it
// is placed at 103 and the action stops. A step of exactly 3 also arrives, but the action ends
// only on the next tick, when no way is left.
bool CActionMoveTo::Advance(CGameCreature& creature, uint32_t elapsedMs) {
    if (!IsOnMap(creature)) return false;
    const float x = creature.position.x;
    // A negative speed counts as standing still, so the creature can't walk backwards.
    const float step = std::max(creature.GetMoveSpeed() * static_cast<float>(elapsedMs), 0.0f);
    if (!hasTarget) {
        creature.SetPosition(direction > 0 ? x + step : x - step);
        return true;
    }

    const float way = targetX - x;
    if (qo_lib::IsZero(way) || step > std::fabs(way)) {
        if (!qo_lib::IsZero(way)) creature.SetPosition(targetX);
        FaceAhead(creature);
        return false;
    }
    // Faces the target anew each tick, because UpdateMoveTo may have moved it to the other side.
    creature.SetDirection(targetX);
    creature.SetPosition(way > 0 ? x + step : x - step);
    return true;
}

void CActionSetPos::SerializeFields(QoPacket& packet) {
    packet << x;
}

bool CActionSetPos::Begin(CGameCreature& creature) {
    m_placed = true;
    creature.SetPosition(x);
    return true;
}

// An action replaced before Begin ran still moves the creature, so a jump isn't lost when
// something follows it at once.
void CActionSetPos::End(CGameCreature& creature) {
    if (!m_placed) creature.SetPosition(x);
}

void CActionPlayPose::SerializeFields(QoPacket& packet) {
    packet << pose << loop;
}

void CActionPrePose::SerializeFields(QoPacket& packet) {
    packet << kind << skillId << targetId << faceToX;
}

bool CActionPrePose::Begin(CGameCreature& creature) {
    creature.SetDirection(faceToX);
    return true;
}

// Here elapsed counts the time since the last turn, not the age of the action, and duration plays
// no part. With ticks of 100 ms the creature turns on the sixth, at 600. The action goes on until
// it is replaced or interrupted.
bool CActionPrePose::Advance(CGameCreature& creature, uint32_t /*elapsedMs*/) {
    if (targetId == 0 || elapsed <= kTurnInterval) return true;
    elapsed = 0;
    if (const CGameCreature* target = World() ? World()->FindCreature(targetId) : nullptr) {
        creature.SetDirection(target->position.x);
    }
    return true;
}

void CActionRelease::SerializeFields(QoPacket& packet) {
    // The count travels as one byte, so of 300 results only the first 255 are sent.
    auto count = static_cast<uint8_t>(std::min<size_t>(results.size(), UINT8_MAX));
    packet << kind << skillId << faceToX << count;
    // The id has been read by CAction::Serialize before this, so each result can take it without
    // its being sent again.
    if (packet.IsReading()) results.assign(count, {0, false, id});
    for (size_t i = 0; i < count; ++i) packet << results[i].targetId << results[i].hit;
}

// Only a skill's parameters are looked up here. For other kinds releaseParam must be set before
// the first tick, or the action stops at once.
bool CActionRelease::Begin(CGameCreature& creature) {
    if (kind == kReleaseSkill) {
        const CSkillClass* skill = SkillSystem_Shared() ? SkillSystem_Shared()->GetSkillClass(skillId) : nullptr;
        releaseParam = skill ? &skill->param : nullptr;
    }
    if (!ACTION_CHECK(releaseParam, "pActionRelease->m_pReleaseParam")) return false;
    duration = creature.IsInServerWar() ? releaseParam->poseTimePvP : releaseParam->poseTime;
    creature.SetDirection(faceToX);
    return true;
}

void CActionBeatenDown::SerializeFields(QoPacket& packet) {
    packet << hitId << slideToX << heavy;
}

// Picks the speed from which an even slowdown comes to rest just at slideToX: speed = sqrt(2 *
// deceleration * way), and time = 2 * way / speed. A way of 100 gives about 0.506 units a
// millisecond and 395 ms. With no way to go the speed is 0, and duration is set to 0 without
// dividing by it.
bool CActionBeatenDown::Begin(CGameCreature& creature) {
    if (!IsOnMap(creature)) return false;
    const float way = std::fabs(creature.position.x - slideToX);
    deceleration = kSlideDeceleration;
    speed = std::sqrt(way * (2 * kSlideDeceleration));
    duration = speed > 0 ? Truncate(2 * way / speed) : 0;
    sliding = true;
    return true;
}

bool CActionBeatenDown::Advance(CGameCreature& creature, uint32_t elapsedMs) {
    const float x = creature.position.x;
    const float way = std::fabs(x - slideToX);
    const auto time = static_cast<float>(elapsedMs);
    // A step that would pass slideToX isn't taken; the slide ends where the creature is. The zero
    // test also protects the division by way below.
    if (qo_lib::IsZero(way) || speed * time > way || elapsed > duration) return false;
    // (slideToX - x) / way is 1 or -1 and only gives the direction.
    creature.SetPosition(x + speed * time * (slideToX - x) / way);
    speed -= time * deceleration;
    return speed > 0;
}

void CActionHitPos::SerializeFields(QoPacket& packet) {
    packet << hitId;
}

bool CActionHitPos::Begin(CGameCreature& creature) {
    if (!IsOnMap(creature)) return false;
    duration = kFlinchTime;
    flinching = true;
    return true;
}
