#include "engine/figures/playhead.h"

#include <algorithm>

namespace engine {
namespace {

constexpr float kFastest = 100;
// Frames of 1/40 s add up to slightly more or less than the times in a file. This margin keeps a halt from slipping
// into the next frame.
constexpr double kSlack = 1e-5;

}  // namespace

float PlayableSpeed(float speed) {
    return speed > 0 ? std::min(speed, kFastest) : 0;
}

Playhead::Halt Playhead::Advance(double& seconds) {
    if (m_atRoundEnd) {
        m_atRoundEnd = false;
        m_time = 0;
        m_nextEvent = 0;
    }
    const bool eventAhead = m_nextEvent < m_animation->events.size();
    const double way = (eventAhead ? m_animation->events[m_nextEvent].time : m_animation->seconds) - m_time;
    const bool arrives = way <= seconds + kSlack;
    const double step = arrives ? way : seconds;
    m_time += step;
    m_elapsed += step;
    seconds = std::max(seconds - step, 0.0);

    if (!arrives) return Halt::kTimeIsUp;
    if (eventAhead) {
        ++m_nextEvent;
        return Halt::kEvent;
    }
    m_atRoundEnd = true;
    ++m_rounds;
    return Halt::kRoundEnd;
}

}  // namespace engine
