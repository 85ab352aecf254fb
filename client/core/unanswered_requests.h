#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "client/core/deadline.h"

// The latest request to each game system, until that system has said something. The same once more would undo the
// first or be refused, and the player would read an error over what is going well.
class CUnansweredRequests {
public:
    // False for a repeated request. Otherwise the request is recorded.
    bool Add(int16_t system, const std::string& request) {
        SRequest& latest = m_latest[system];
        if (latest.patience.IsAhead() && latest.bytes == request) return false;
        latest.bytes = request;
        latest.patience.Start(kPatienceSeconds);
        return true;
    }
    void Answer(int16_t system) { m_latest.erase(system); }
    void ForgetAll() { m_latest.clear(); }

private:
    static constexpr uint32_t kPatienceSeconds = 10;  // some requests are never answered

    struct SRequest {
        std::string bytes;
        CDeadline patience;
    };
    std::map<int16_t, SRequest> m_latest;
};
