#include "qo_lib/net.h"

#include <algorithm>

#include "qo_lib/net_server.h"

namespace qo_lib {

Qo_NetDevice::Qo_NetDevice() = default;

Qo_NetDevice::~Qo_NetDevice() = default;

Qo_NetClient* Qo_NetDevice::CreateClient(int) {
    return m_clients.Add(std::make_unique<Qo_NetClient>(m_frames));
}

Qo_NetServer* Qo_NetDevice::CreateServer(int) {
    m_servers.push_back(std::make_unique<Qo_NetServer>(m_frames, m_watch));
    return m_servers.back().get();
}

void Qo_NetDevice::CloseClient(Qo_NetClient* client, uint32_t lingerMs) {
    if (m_clients.Contains(client)) client->Close(lingerMs);
}

void Qo_NetDevice::CloseServer(Qo_NetServer* server, uint32_t lingerMs) {
    for (size_t i = 0; i < m_servers.size(); ++i) {
        if (m_servers[i].get() == server) return server->Close(lingerMs);
    }
}

void Qo_NetDevice::Tick() {
    // Callbacks may add servers.
    for (size_t i = 0; i < m_servers.size(); ++i) m_servers[i]->Tick();
    m_clients.Tick();
    m_clients.EndClosed();

    m_clients.DeleteOld();
    m_servers.erase(
        std::remove_if(m_servers.begin(), m_servers.end(), [](const auto& server) { return server->IsDeletable(); }),
        m_servers.end());
}

void Qo_NetDevice::Exit() {
    for (size_t i = 0, count = m_servers.size(); i < count; ++i) m_servers[i]->Close(0);
    m_clients.EndAll();
    m_clients.Clear();
    m_servers.clear();
}

}  // namespace qo_lib
