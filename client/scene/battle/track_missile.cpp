/*
 * Each tick moves the missile either along the lane towards its victims or in an arc to a fixed
 * point. When it hits or its flight is over, _OnPose takes the carried hits and hands them to a
 * burst effect, which shows the damage. SetEnded tells it that the rules are done, after which the
 * next burst is its last. The animation loops, so the flight decides when the missile ends.
 */
#include "client/scene/battle/track_missile.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "client/scene/battle/damage_numbers.h"
#include "client/scene/battle/display_npc.h"
#include "client/scene/battle/map_scene.h"
#include "common/battle/release/release_param.h"
#include "common/model/creature/npc.h"

using namespace engine;

namespace {

constexpr float kLongestFlight = 5;
constexpr float kGravity = 6000;
constexpr float kClimbSpeed = 300;  // of one that homes
constexpr float kChestHeight = 50;

}  // namespace

CTrackMissile::CTrackMissile(CMapScene& scene, const std::string& effect, const STrackMissileParam& param)
    : CSpriteEffect(effect),
      m_scene(scene),
      m_param(param),
      m_direction(param.targetX > param.start.x ? 1.0f : -1.0f),
      m_place(param.start),
      m_targetY(param.start.y),
      m_riseSpeed(param.riseSpeed),
      m_ended(param.ended) {
    SetPosition(m_place);
    Play(true, 1, m_direction < 0);
}

void CTrackMissile::Tick(float seconds) {
    CSpriteEffect::Tick(seconds);
    if (!IsPlaying()) return;
    m_age += seconds;
    // The age limit ends any flight after 5 seconds, so a homing missile that never meets anyone
    // doesn't stay forever.
    const EFlight flight = m_age > kLongestFlight ? EFlight::kIsOver : m_param.homes ? Home(seconds) : FlyArc(seconds);
    if (flight == EFlight::kGoesOn) return SetPosition(m_place);
    _OnPose(flight == EFlight::kIsOver);
}

CTrackMissile::EFlight CTrackMissile::Home(float seconds) {
    m_place.x += m_direction * seconds * m_param.speed;
    // The climb never overshoots: a tick of 0.1 seconds allows 30 units, but with 12 left it moves
    // 12.
    const float climb = std::min(std::abs(m_targetY - m_place.y), seconds * kClimbSpeed);
    m_place.y += m_targetY > m_place.y ? climb : -climb;

    const CDisplayNpc* target = nullptr;
    bool hasVictim = false;
    for (const SDamageDataEvent& event : m_events) {
        const CDisplayNpc* carried = m_scene.FindCreature(event.damage.creatureId);
        if (!carried) continue;
        hasVictim = true;
        // Passing one carried victim is enough, and the burst then shows all hits carried so far.
        if (HasPassed(carried->Position().x)) return EFlight::kHits;
        const auto distance = [this](const CDisplayNpc& npc) { return std::abs(npc.Position().x - m_place.x); };
        if (m_param.seeks && (!target || distance(*carried) < distance(*target))) target = carried;
    }
    // The rules will send nothing more and none of the victims has a figure left, so there is
    // nobody to fly to.
    if (!m_events.empty() && m_ended && !hasVictim) return EFlight::kIsOver;
    if (!target && m_param.seeks) target = FindNearestFoe();
    // Without a target the last height stays, and the missile flies on level once it has reached
    // it.
    if (target) m_targetY = target->Position().y + kChestHeight;
    return EFlight::kGoesOn;
}

CTrackMissile::EFlight CTrackMissile::FlyArc(float seconds) {
    const float step = seconds * m_param.speed;
    m_place.y += m_riseSpeed * seconds;
    m_riseSpeed -= kGravity * seconds;
    // Less than one step is left, so it lands exactly on the target's x. Moving a full step would
    // carry it past, and the distance would then grow.
    if (std::abs(m_param.targetX - m_place.x) < step) {
        m_place.x = m_param.targetX;
        return EFlight::kIsOver;
    }
    m_place.x += m_direction * step;
    return EFlight::kGoesOn;
}

const CDisplayNpc* CTrackMissile::FindNearestFoe() const {
    const CDisplayNpc* ownerFigure = m_scene.FindCreature(m_param.ownerId);
    const CGameNpc* owner = ownerFigure ? ownerFigure->GetNpc() : nullptr;
    const CDisplayNpc* nearest = nullptr;
    float leastDistance = 0;
    m_scene.ForEachFigure([&](CDisplayNpc& figure) {
        const CGameNpc* npc = figure.GetNpc();
        // The owner is left out explicitly, because a charmed owner looks for figures of its own
        // side, itself included.
        if (!npc || npc == owner || npc->IsDead() || HasPassed(figure.Position().x)) return;
        // Normally the owner's side is skipped; while the owner is charmed, the other side is. If
        // the owner has no figure, both sides count.
        if (owner && (npc->side == owner->side) != (owner->charmCount > 0)) return;
        const float distance = std::abs(figure.Position().x - m_place.x);
        if (nearest && distance >= leastDistance) return;
        nearest = &figure;
        leastDistance = distance;
    });
    return nearest;
}

// Those it hits may be drawn some steps behind the place where the rules have them, so it flies on to them.
void CTrackMissile::SetEnded(bool atOnce) {
    const bool fliesOn = m_param.homes && !m_events.empty();
    // An arc, or a homing missile without hits, bursts where it is. A homing one with hits only
    // notes the end and bursts at its victim.
    if (atOnce && !fliesOn) return _OnPose(true);
    m_ended = true;
    if (m_events.empty()) Shutdown();
}

// Its hits are taken out first, because showing them may bring new hits.
void CTrackMissile::_OnPose(bool ends) {
    if (IsShutdown()) return;
    // The strike may run after the missile has been removed, so it owns the hits and doesn't use
    // the missile itself. The scene and the release are held by reference and must outlive the
    // burst.
    const auto strike = [&scene = m_scene, events = std::exchange(m_events, {}), &release = *m_param.release,
                         owner = m_param.ownerId] {
        for (const SDamageDataEvent& event : events) {
            ShowDamage(scene, event);
            scene.Held()._TestSkillFlyDie(event.damage.creatureId, owner, release);
        }
    };
    // A piercing missile skips this and goes on, now empty, to collect new hits.
    if (ends || m_ended) Shutdown();
    const SReleaseParam& release = *m_param.release;
    const SAreaEffect burst{
        release.sceneEffect, m_place, release.sceneEffectDown, false, m_direction < 0, false, strike};
    // Without a burst effect to carry the strike, the damage is shown at once, or it would be
    // lost.
    if (!m_scene.AddAreaEffect(burst)) strike();
}
