#pragma once

#include <cstdint>
#include <vector>

#include "client/scene/battle/held_events.h"
#include "client/scene/battle/sprite_effect.h"

class CDisplayNpc;
class CMapScene;
struct SReleaseParam;

struct STrackMissileParam {
    const SReleaseParam* release = nullptr;
    engine::Vec2 start;
    float targetX = 0;    // where an arc ends
    float speed = 0;      // units a second
    float riseSpeed = 0;  // of an arc, at its start
    bool homes = false;   // along the lane, otherwise in an arc
    bool seeks = false;   // it rises or sinks to its victim, or to the nearest foe while it carries no hit
    uint32_t ownerId = 0;
    uint8_t flyId = 0;
    bool ended = false;  // the rules are done with it
};

// A missile on its way over the screen. It carries the hits that the rules have already decided and shows them where it
// bursts. A piercing one flies on after that.
class CTrackMissile : public CSpriteEffect {
public:
    CTrackMissile(CMapScene& scene, const std::string& effect, const STrackMissileParam& param);

    void Tick(float seconds) override;
    void Carry(const SDamageDataEvent& event) { m_events.push_back(event); }
    void SetEnded(bool atOnce);  // the model's missile is over: it ends with what it carries
    bool IsOf(uint32_t ownerId, uint8_t flyId) const { return m_param.ownerId == ownerId && m_param.flyId == flyId; }

private:
    enum class EFlight { kGoesOn, kHits, kIsOver };

    EFlight Home(float seconds);
    EFlight FlyArc(float seconds);
    const CDisplayNpc* FindNearestFoe() const;
    bool HasPassed(float x) const { return m_direction * (m_place.x - x) > 0; }
    void _OnPose(bool ends);

    CMapScene& m_scene;
    const STrackMissileParam m_param;
    std::vector<SDamageDataEvent> m_events;
    const float m_direction;  // 1 to the right, -1 to the left
    engine::Vec2 m_place;
    float m_targetY;
    float m_riseSpeed;
    float m_age = 0;
    bool m_ended;
};
