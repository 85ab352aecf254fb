#pragma once

#include <string>

#include "engine/figures/rig.h"

namespace engine {

// A speed that a figure can play at: never backwards, and not so fast that a frame would take forever.
float PlayableSpeed(float speed);

// Where a figure stands in an animation, which it borrows.
//
// It halts at every event and at the end of every round, so its owner tells them one by one, each at its own pose,
// however long the frame is; and may do anything in between.
class Playhead {
public:
    enum class Halt { kTimeIsUp, kEvent, kRoundEnd };

    Playhead(const Animation& animation, bool loops) : m_animation(&animation), m_loops(loops) {}

    // Goes on to the next halt and takes the time for it from the seconds. After a round's end the next one begins.
    Halt Advance(double& seconds);

    const Animation& GetAnimation() const { return *m_animation; }
    bool Loops() const { return m_loops; }
    float Time() const { return static_cast<float>(m_time); }                                   // within the round
    double Elapsed() const { return m_elapsed; }                                                // since the start
    int Rounds() const { return m_rounds; }                                                     // those completed
    const std::string& EventName() const { return m_animation->events[m_nextEvent - 1].name; }  // after kEvent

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
