/*
 * Derives the server's time from a stamp, counts battle time frame by frame and paces the network
 * tick.
 */
#include "client/core/client_clocks.h"

#include "qo_lib/time.h"

using qo_lib::QoTime;

void CClientClocks::SetServerTime(uint32_t seconds) {
    m_serverTime = seconds;
    m_serverTimeStamp = QoTime::Milliseconds();
}

uint32_t CClientClocks::GetServerTime() const {
    // Set to 1000 at stamp 5000, it gives 1002 at 7500.
    return m_serverTime + (QoTime::Milliseconds() - m_serverTimeStamp) / 1000;
}

void CClientClocks::Count(int& pauses, bool on) {
    if (on) {
        ++pauses;
    } else if (pauses > 0) {
        --pauses;
    }
}

void CClientClocks::StartLocal() {
    m_local = QoTime::Milliseconds();
}

uint32_t CClientClocks::AdvanceLocal(float seconds) {
    // Written as a negation so that NaN also counts as 0.
    const uint32_t elapsed = IsSkillPaused() || !(seconds > 0) ? 0 : static_cast<uint32_t>(seconds * 1000);
    m_local += elapsed;
    return elapsed;
}

bool CClientClocks::IsNetworkTickDue(float seconds) {
    constexpr float kInterval = 0.05f;
    m_sinceNetworkTick += seconds;
    if (m_sinceNetworkTick <= kInterval) return false;
    // The excess carries over: 0.06 triggers a tick and leaves 0.01.
    m_sinceNetworkTick -= kInterval;
    return true;
}
