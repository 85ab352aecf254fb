#pragma once

#include <mutex>
#include <optional>
#include <vector>

#include "localserver/local_servers.h"

namespace localserver {

// The faults that tests have requested, in their order. Any thread may use it.
class Faults {
public:
    void Add(const Fault& fault);
    void Clear();
    bool IsEmpty();

    std::optional<Fault> Take(Step step) { return Take(step, false); }
    // For an answer that has a result, before anything is done: the result with which to refuse, never 0.
    std::optional<uint8_t> TakeRefusal(Step step);

private:
    std::optional<Fault> Take(Step step, bool onlyRefusal);

    std::mutex m_mutex;
    std::vector<Fault> m_faults;
};

}  // namespace localserver
