#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <set>

#include "engine/base/geometry.h"

class CGameNpc;
class CMap;

// Leads a fight from its first wave to its end: both sides walk in and fight until one of them has fallen or the time
// is up. After a wave the heroes recover and walk on to the next one.
//
// A fallen fighter counts when its figure lies on the ground, which is a moment after its death in the model. When both
// sides fall together, the fight is lost. The fight ends two seconds after it is decided, whoever falls, is summoned or
// is revived in that time. A defeat leaves the map no stars.
class CFightCourse {
public:
    enum class EStep { kNone, kWaveBegun, kWaveCleared, kNextWave, kOver };

    CFightCourse(CMap& map, int waveCount);  // starts the clock

    EStep Tick();  // what has just happened

    int GetWave() const { return m_wave; }  // from 1
    int GetWaveCount() const { return m_waveCount; }
    bool IsLastWave() const { return m_wave >= m_waveCount; }
    bool IsWaveCleared() const { return m_isCleared; }
    bool IsDecided() const { return m_endsAt.has_value(); }
    bool IsOver() const { return m_isOver; }
    bool IsTimeUp() const { return m_isTimeUp; }
    static int GetTimeLeft();  // milliseconds

    std::function<void(const CGameNpc& enemy, engine::Vec2 place)> onEnemyFallen;

private:
    struct SLiving {
        bool heroes = false;
        bool enemies = false;
    };

    SLiving CountLiving();
    void LeadIn();
    void WalkOut();
    bool HaveHeroesLeft() const;
    void Celebrate();
    void BeginNextWave();
    void Bury(uint32_t creatureId);
    EStep End();

    const int m_waveCount;
    int m_wave = 1;
    bool m_hasBegun = false;  // a hero has crossed its line in this wave
    bool m_areAllIn = false;
    bool m_isCleared = false;
    bool m_hasCelebrated = false;
    bool m_isLost = false;  // no hero is left
    bool m_isTimeUp = false;
    bool m_isOver = false;
    std::optional<uint32_t> m_endsAt;  // once it is decided, on the battle clock
    std::set<uint32_t> m_fadingIds;    // fighters whose figures are still falling
};
