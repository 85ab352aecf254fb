#pragma once

#include <gtest/gtest.h>

#include <chrono>
#include <functional>
#include <thread>

#include "qo_lib/time.h"

namespace qo_lib {

// Base of the tests with connections. Their clock stands still until the test moves it; only the loopback
// itself is waited for.
class TickTest : public testing::Test {
protected:
    TickTest() { QoTime::SetSource(&Clock); }
    ~TickTest() override { QoTime::SetSource(nullptr); }

    virtual void Tick() = 0;

    void Pass(uint64_t milliseconds) {
        s_now += milliseconds;
        Tick();
    }
    bool TickUntil(const std::function<bool()>& done) {
        const auto limit = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        while (!done()) {
            if (std::chrono::steady_clock::now() > limit) return false;
            Tick();
            std::this_thread::yield();
        }
        return true;
    }

private:
    static uint64_t Clock() { return s_now; }
    static inline uint64_t s_now = 1000;
};

}  // namespace qo_lib
