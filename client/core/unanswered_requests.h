#pragma once

#include <algorithm>
#include <cstdint>
#include <map>
#include <string>

#include "qo_lib/time.h"

// The latest request to each game system, until that system has said something. The same once more would undo the
// first or be refused, and the player would read an error over what is going well.
class CUnansweredRequests {
public:
    // "heard" counts the bytes that the connection has received so far.
    void Add(int16_t system, const std::string& request, int64_t heard) {
        m_latest[system] = {request, qo_lib::QoTime::Milliseconds(), heard};
    }
    // Whether the request has just been sent. Some are never answered, so that counts only as long as an answer takes,
    // or longer while the connection is silent: it may have stalled, and bring the answer late.
    bool IsRepeat(int16_t system, const std::string& request, uint32_t answerMs, int64_t heard) const {
        const auto latest = m_latest.find(system);
        if (latest == m_latest.end() || latest->second.bytes != request) return false;
        const uint32_t patienceMs = heard == latest->second.heard ? std::max(answerMs, kSilentMs) : answerMs;
        return qo_lib::QoTime::Milliseconds() - latest->second.time < patienceMs;
    }
    void Answer(int16_t system) { m_latest.erase(system); }
    void ForgetAll() { m_latest.clear(); }

private:
    static constexpr uint32_t kSilentMs = 10'000;

    struct SRequest {
        std::string bytes;
        uint32_t time = 0;
        int64_t heard = 0;
    };
    std::map<int16_t, SRequest> m_latest;
};
