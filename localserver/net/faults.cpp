/*
 * Keeps the requested faults in one list under a mutex and hands out the oldest for a step.
 */
#include "localserver/net/faults.h"

#include <algorithm>

namespace localserver {

void Faults::Add(const Fault& fault) {
    const std::lock_guard lock(m_mutex);
    if (fault.times > 0) m_faults.push_back(fault);
}

void Faults::Clear() {
    const std::lock_guard lock(m_mutex);
    m_faults.clear();
}

bool Faults::IsEmpty() {
    const std::lock_guard lock(m_mutex);
    return m_faults.empty();
}

std::optional<uint8_t> Faults::TakeRefusal(Step step) {
    const std::optional<Fault> fault = Take(step, true);
    if (!fault) return std::nullopt;
    // A result of 0 cannot come out: 0 becomes 1, and 300 becomes 255.
    return static_cast<uint8_t>(std::clamp(fault->value, 1, UINT8_MAX));
}

std::optional<Fault> Faults::Take(Step step, bool onlyRefusal) {
    const std::lock_guard lock(m_mutex);
    const auto next = std::find_if(m_faults.begin(), m_faults.end(), [step](const Fault& f) { return f.step == step; });
    // Only the step's first fault counts. If it is no refusal, it stays for Link::Answer to take.
    if (next == m_faults.end() || (onlyRefusal && next->kind != Fault::kRefuse)) return std::nullopt;
    const Fault fault = *next;
    if (--next->times == 0) m_faults.erase(next);
    return fault;
}

}  // namespace localserver
