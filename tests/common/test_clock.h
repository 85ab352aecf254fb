#pragma once

#include "qo_lib/time.h"

// While it exists, the library's clocks only move when a test moves them. It starts on a Monday at noon, local time.
// The milliseconds continue from test to test in one process, because some code remembers when something last happened.
class TestClock {
public:
    TestClock() {
        s_before += s_passed;
        s_passed = 0;
        s_start = static_cast<uint32_t>(qo_lib::QoTime(2025, 3, 3, 12, 0, 0).seconds);
        qo_lib::QoTime::SetSource(&Milliseconds);  // continues without a jump
        s_before += 60'000;                        // nothing of an earlier test has only just happened
        qo_lib::QoTime::SetWallSource(&Seconds);
    }
    ~TestClock() {
        qo_lib::QoTime::SetSource(nullptr);
        qo_lib::QoTime::SetWallSource(nullptr);
    }

    void Pass(uint64_t milliseconds) {
        s_passed += milliseconds;
        qo_lib::QoTime::Milliseconds();
    }

    // The date moves on, and no time passes: no connection grows silent, and no countdown runs.
    static void PassDay() { s_start += 24 * 60 * 60; }

    static uint64_t Passed() { return s_passed; }  // milliseconds since the test has begun
    static uint64_t Milliseconds() { return s_before + s_passed; }
    static uint32_t Seconds() { return s_start + static_cast<uint32_t>(s_passed / 1000); }

private:
    static inline uint64_t s_before = 0;  // in earlier tests
    static inline uint64_t s_passed = 0;
    static inline uint32_t s_start = 0;
};
