/*
 * Connects the network library's callbacks to links: a new connection gets a Link, its commands go
 * to the subclass through OnPacket, and its end removes the link. Answers only gather in the links
 * until Transmit sends them.
 */
#include "localserver/net/framed_server.h"

#include <algorithm>
#include <utility>

#include "qo_lib/net.h"

namespace localserver {

using qo_lib::Qo_NetClient;
using qo_lib::Qo_NetServer;

FramedServer::~FramedServer() {
    Shut();
}

bool FramedServer::Listen(uint16_t port) {
    if (m_server) return true;
    m_server = static_cast<qo_lib::Qo_NetDevice*>(qo_lib::QoBase::Instance().GetEnginePtr("net"))->CreateServer();
    int taken = 0;
    // Port 0 takes any free port, so the real one is read back.
    if (!m_server->Init(kHost, port, this) || !m_server->GetLocalAddr(nullptr, &taken)) {
        Shut();
        return false;
    }
    m_port = static_cast<uint16_t>(taken);
    return true;
}

void FramedServer::Shut() {
    // The map is emptied before the links end, so a disconnect reported meanwhile finds nothing to
    // remove from the map being walked.
    for (const auto& [connection, link] : std::exchange(m_links, {})) link->Abort();
    if (m_server) std::exchange(m_server, nullptr)->Close(0);
}

bool FramedServer::HasNews() const {
    return m_hasHeard ||
           std::any_of(m_links.begin(), m_links.end(), [](const auto& link) { return link.second->HasNews(); });
}

void FramedServer::Transmit() {
    m_hasHeard = false;
    for (const auto& [connection, link] : m_links) link->Transmit();
}

void FramedServer::Withdraw(const std::string& reason) {
    for (const auto& [connection, link] : m_links) link->Withdraw(reason);
}

void FramedServer::OnConnect(Qo_NetServer*, Qo_NetClient* connection) {
    constexpr size_t kMaxLinks = 128;  // all servers together leave descriptors for their files
    // With 128 links, the next connection is closed and never gets one.
    if (m_links.size() >= kMaxLinks) return connection->Close(0);
    if (m_server) m_links[connection] = std::make_shared<Link>(*connection, m_faults, m_knowsCloseReasons);
}

void FramedServer::OnDisconnect(Qo_NetServer*, Qo_NetClient* connection, int) {
    if (const auto gone = m_links.extract(connection)) gone.mapped()->Abort();
}

void FramedServer::OnReceive(Qo_NetServer*, Qo_NetClient* connection, QoPacket& command) {
    m_hasHeard = true;
    const auto found = m_links.find(connection);
    // Commands that still arrive for a closing link are dropped.
    if (found != m_links.end() && found->second->IsOpen()) OnPacket(*found->second, command);
}

}  // namespace localserver
