#pragma once

#include <string>

#include "engine/figures/rig.h"

namespace engine {

// Limits a figure's playing speed: never backwards, and never so fast that a frame would take forever.
float PlayableSpeed(float speed);

// The position of a figure within an animation, which it borrows.
//
// It halts at every event and at the end of every round. So its owner reports them one by one, each in the right pose,
// even in a long frame, and may do anything in between.
class Playhead {
public:
    enum class Halt { kTimeIsUp, kEvent, kRoundEnd };

    Playhead(const Animation& animation, bool loops) : m_animation(&animation), m_loops(loops) {}

    // Moves on to the next halt and subtracts the time used from the seconds. After the end of a round the next one
    // begins.
    Halt Advance(double& seconds);

    const Animation& GetAnimation() const { return *m_animation; }
    bool Loops() const { return m_loops; }
    float Time() const { return static_cast<float>(m_time); }                                   // time within the round
    double Elapsed() const { return m_elapsed; }                                                // time since the start
    int Rounds() const { return m_rounds; }                                                     // completed rounds
    const std::string& EventName() const { return m_animation->events[m_nextEvent - 1].name; }  // set after kEvent

private:
    const Animation* m_animation;
    bool m_loops;
    bool m_atRoundEnd = false;
    double m_time = 0;
    double m_elapsed = 0;
    size_t m_nextEvent = 0;
    int m_rounds = 0;
};

}  // namespace engine
