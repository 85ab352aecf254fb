#pragma once

#include <cstdint>
#include <optional>

#include "qo_lib/time.h"

// A moment to wait for, on the library's clock: no pause of the game and no change of the phone's date moves it.
class CDeadline {
public:
    void Start(uint32_t seconds) { m_moment = qo_lib::QoTime::Milliseconds() + seconds * 1000; }
    void Stop() { m_moment.reset(); }

    bool IsSet() const { return m_moment.has_value(); }
    bool IsOver() const { return m_moment && qo_lib::QoTime::IsReached(*m_moment, qo_lib::QoTime::nowMSecond); }
    bool IsAhead() const { return m_moment && !IsOver(); }

private:
    std::optional<uint32_t> m_moment;
};
