/*
 * Holds connections and runs one step of their life on all of them, while callbacks may add more.
 * The holder calls Tick, EndClosed and DeleteOld in turn, and deletion is kept apart from the
 * loops that call owners.
 */
#include "qo_lib/net_client_set.h"

#include <algorithm>

namespace qo_lib {

Qo_NetClient* Qo_NetClientSet::Add(std::unique_ptr<Qo_NetClient> connection) {
    m_connections.push_back(std::move(connection));
    return m_connections.back().get();
}

bool Qo_NetClientSet::Contains(const Qo_NetClient* connection) const {
    // Only addresses are compared, so the pointer may belong to another holder or to a deleted
    // connection.
    return std::any_of(m_connections.begin(), m_connections.end(),
                       [=](const auto& held) { return held.get() == connection; });
}

bool Qo_NetClientSet::AwaitsSeed() const {
    return std::any_of(m_connections.begin(), m_connections.end(),
                       [](const auto& held) { return held->m_state == kNetSeeding; });
}

// Connections that are added during the loop are left out. Otherwise an owner that reconnects whenever a connection
// ends would keep it from finishing.
void Qo_NetClientSet::ForEach(void (Qo_NetClient::*step)()) {
    const size_t count = m_connections.size();
    // Elements are reached by index, because Add may move the vector's storage during a step and
    // invalidate iterators.
    for (size_t i = 0; i < count; ++i) (m_connections[i].get()->*step)();
}

void Qo_NetClientSet::Tick() {
    ForEach(&Qo_NetClient::Tick);
}

void Qo_NetClientSet::EndClosed() {
    ForEach(&Qo_NetClient::EndClosed);
}

void Qo_NetClientSet::EndAll() {
    ForEach(&Qo_NetClient::EndNow);
}

void Qo_NetClientSet::DeleteOld() {
    m_connections.erase(std::remove_if(m_connections.begin(), m_connections.end(),
                                       [](const auto& connection) { return connection->IsDeletable(); }),
                        m_connections.end());
}

}  // namespace qo_lib
