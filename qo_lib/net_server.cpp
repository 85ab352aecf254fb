/*
 * Accepts connections on a thread and hands them through the m_waiting queue to the main loop,
 * where Tick welcomes them and runs their steps. The server is the owner that its connections
 * call, and it passes their events on to its own owner.
 */
#include "qo_lib/net_server.h"

#include "qo_lib/time.h"
#include "qo_lib/util.h"

namespace qo_lib {

Qo_NetServer::Qo_NetServer(QoFramePool& frames, QoSocketWatch& watch) : m_frames(frames), m_watch(watch) {
}

Qo_NetServer::~Qo_NetServer() {
    // The thread must stop first, or it could push another connection after the queue has been
    // emptied.
    m_acceptThread.Stop();
    while (Qo_NetClient* connection = m_waiting.Pop()) delete connection;
}

bool Qo_NetServer::Init(const char* address, int port, Qo_NetServerNotify* notify) {
    if (m_socket >= 0 || m_closing || port < 0 || port > UINT16_MAX) return false;
    m_socket = QoListen(address, static_cast<uint16_t>(port));
    if (m_socket < 0) return false;
    if (notify) m_notify = notify->m_self;
    return m_acceptThread.Start(m_socket, m_watch,
                                [this](int socket) { m_waiting.Push(new Qo_NetClient(m_frames, socket)); });
}

uint32_t Qo_NetServer::ComputeSeed() const {
    return m_seeding ? qoRandomBits() : 0;
}

void Qo_NetServer::CloseClient(Qo_NetClient* connection, uint32_t lingerMs) {
    if (m_connections.Contains(connection)) connection->Close(lingerMs);
}

void Qo_NetServer::Tick() {
    m_ticking = true;
    m_connections.EndClosed();
    m_connections.DeleteOld();
    AcceptWaiting();
    m_connections.Tick();
    m_ticking = false;
}

void Qo_NetServer::AcceptWaiting() {
    // The queue owns its connections through raw pointers until Add takes them. m_closing is
    // tested each time, because OnConnect may close the server.
    while (Qo_NetClient* accepted = m_closing ? nullptr : m_waiting.Pop()) {
        Qo_NetClient* connection = m_connections.Add(std::unique_ptr<Qo_NetClient>(accepted));
        // The connection is ready before the owner sees it, so OnConnect can already send.
        connection->Welcome(this, ComputeSeed());
        if (Qo_NetServerNotify* notify = Notify()) notify->OnConnect(this, connection);
    }
}

void Qo_NetServer::OnDisconnect(Qo_NetClient* connection, int reason) {
    if (Qo_NetServerNotify* notify = Notify()) notify->OnDisconnect(this, connection, reason);
}

void Qo_NetServer::OnReceive(Qo_NetClient* connection, QoPacket& command) {
    if (Qo_NetServerNotify* notify = Notify()) notify->OnReceive(this, connection, command);
}

void Qo_NetServer::Close(uint32_t lingerMs) {
    if (m_closing) return;
    m_acceptThread.Stop();
    // This must run before m_closing is set, which stops AcceptWaiting. Within a callback of Tick
    // it is skipped, so that ticks don't nest.
    if (!m_ticking) Tick();  // data that has already arrived still counts
    m_closing = true;
    m_deadline = QoTime::nowMSecond + lingerMs;
    m_connections.EndAll();
    _Close();
}

bool Qo_NetServer::IsDeletable() const {
    return m_closed && QoTime::IsReached(m_deadline, QoTime::nowMSecond);
}

}  // namespace qo_lib
