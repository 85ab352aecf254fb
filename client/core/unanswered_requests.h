#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "qo_lib/time.h"

// The latest request to each game system, until that system has said something. The same once more would undo the
// first or be refused, and the player would read an error over what is going well.
class CUnansweredRequests {
public:
    void Add(int16_t system, const std::string& request) {
        m_latest[system] = {request, qo_lib::QoTime::Milliseconds()};
    }
    // Whether the request has just been sent. Some are never answered, so that counts only as long as an answer takes.
    bool IsRepeat(int16_t system, const std::string& request, uint32_t answerMs) const {
        const auto latest = m_latest.find(system);
        return latest != m_latest.end() && latest->second.bytes == request &&
               !qo_lib::QoTime::IsReached(latest->second.time + answerMs, qo_lib::QoTime::Milliseconds());
    }
    void Answer(int16_t system) { m_latest.erase(system); }
    void ForgetAll() { m_latest.clear(); }

private:
    struct SRequest {
        std::string bytes;
        uint32_t time = 0;
    };
    std::map<int16_t, SRequest> m_latest;
};
