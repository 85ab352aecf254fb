#pragma once

#include <algorithm>

namespace engine {

// The part of a node that is filled from 0 to 100 percent. The fill actions work on every node that has one.
class Gauge {
public:
    static constexpr float kFull = 100;
    // handles not-a-number too
    static float Clamped(float percent) { return percent > 0 ? std::min(percent, kFull) : 0; }

    float Percent() const { return m_percent; }
    void SetPercent(float percent) { m_percent = Clamped(percent); }

private:
    float m_percent = 0;
};

}  // namespace engine
