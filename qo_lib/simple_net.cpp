#include "qo_lib/simple_net.h"

#include <algorithm>
#include <cstring>
#include <iterator>
#include <utility>

#include "qo_lib/time.h"

namespace qo_lib {
namespace {

constexpr int kSystemBufferLimit = 256 * 1024;  // a large answer waits in our memory, not in the system's

}  // namespace

QoSimpleSocket::QoSimpleSocket(int receiveBufferSize, int sendBufferSize)
    : m_incoming(static_cast<size_t>(receiveBufferSize)), m_sendBufferSize(sendBufferSize) {
}

QoSimpleSocket::~QoSimpleSocket() {
    if (m_socket >= 0) QoCloseSocket(m_socket);
}

bool QoSimpleSocket::Init(int accepted, std::shared_ptr<const QoListenSocket> listening) {
    m_socket = accepted;
    m_listening = std::move(listening);
    if (!m_listening || !QoNonblocking(m_socket)) return false;
    SetOptions();
    QoGetRemoteAddress(m_socket, m_remote);
    SetState(kNetConnecting);
    return true;
}

bool QoSimpleSocket::Init(const char* localAddress, uint16_t localPort) {
    m_socket = QoBindClient(localAddress, localPort);
    return m_socket >= 0;
}

bool QoSimpleSocket::Connect(const char* host, uint16_t port) {
    uint32_t ipv4 = 0;
    if (!QoResolve(host, ipv4) || !QoStartConnect(m_socket, ipv4, port)) return false;
    SetOptions();
    m_connectStart = QoTime::Milliseconds();
    SetState(kNetConnecting);
    return true;
}

void QoSimpleSocket::SetOptions() {
    QoDisableBuffering(m_socket);
    QoSetRecvBufferSize(m_socket, static_cast<int>(m_incoming.size()));
    QoSetSendBufferSize(m_socket, std::min(m_sendBufferSize, kSystemBufferLimit));
}

void QoSimpleSocket::SetState(TNetState state) {
    m_previousState = m_state;
    m_state = state;
}

void QoSimpleSocket::Fail(int reason) {
    m_reason = reason;
    DropOutgoing();
    SetState(kNetClosing);
}

bool QoSimpleSocket::PushData(const char* bytes, int length) {
    if (m_state == kNetClosing || length < 0 || length >= m_sendBufferSize - GetUnsentSize()) return false;
    if (m_sent > m_outgoing.size() / 2) {
        m_outgoing.erase(0, m_sent);
        m_sent = 0;
    }
    m_outgoing.append(bytes, static_cast<size_t>(length));
    return true;
}

void QoSimpleSocket::Close(uint32_t lingerMs) {
    if (m_closing) return;
    m_closing = true;
    PostponeClose(lingerMs);
}

void QoSimpleSocket::PostponeClose(uint32_t lingerMs) {
    if (m_closing) m_deadline = QoTime::nowMSecond + lingerMs;
}

void QoSimpleSocket::MarkAlive() {
    m_lastReceive = QoTime::nowMSecond;
}

void QoSimpleSocket::Tick() {
    switch (m_state) {
        case kNetConnecting:
            return TickConnecting();
        case kNetReady:
            return TickReady();
        case kNetClosing:
            ReportLoss();
            return Close();
        default:
            return;
    }
}

void QoSimpleSocket::TickConnecting() {
    const QoConnectResult result = m_listening ? kConnectReady : QoPollConnect(m_socket, m_connectStart);
    if (result == kConnectPending) return;
    if (result == kConnectReady) {
        m_readyAt = m_lastReceive = QoTime::nowMSecond;
        QoGetRemoteAddress(m_socket, m_remote);
        SetState(kNetReady);
    } else {
        Fail(result);
    }
    OnConnect(result);
}

void QoSimpleSocket::TickReady() {
    if (!Send()) return Fail(kClosedByPeer);
    if (QoTime::Elapsed(m_lastReceive, QoTime::nowMSecond) > kSilenceLimitMs) return Fail(kClosedSilent);
    int received = 0;
    do {
        received = Receive();
        if (received < 0) return Fail(kClosedByPeer);
        if (!OfferUnread()) return Fail(kClosedBadData);
    } while (received > 0 && m_unread == 0);
    if (!Send()) Fail(kClosedByPeer);  // answers are sent at once
}

bool QoSimpleSocket::Send() {
    const int sent = QoSend(m_socket, m_outgoing.data() + m_sent, GetUnsentSize());
    if (sent < 0) return false;
    m_sent += static_cast<size_t>(sent);
    if (GetUnsentSize() == 0) DropOutgoing();
    return true;
}

// Also frees the memory, because it may have held a large answer.
void QoSimpleSocket::DropOutgoing() {
    std::string().swap(m_outgoing);
    m_sent = 0;
}

int QoSimpleSocket::Receive() {
    std::memmove(m_incoming.data(), m_incoming.data() + m_readOffset, static_cast<size_t>(m_unread));
    m_readOffset = 0;
    const int received =
        QoReceive(m_socket, m_incoming.data() + m_unread, static_cast<int>(m_incoming.size()) - m_unread);
    if (received > 0) {
        m_unread += received;
        MarkAlive();
    }
    return received;
}

// Continues until nothing is left or more bytes must arrive. False for bad data.
bool QoSimpleSocket::OfferUnread() {
    while (m_unread > 0 && !IsDue()) {
        const int used = std::min(OnRecv(m_incoming.data() + m_readOffset, m_unread), m_unread);
        if (used <= 0) return used == 0;
        m_readOffset += used;
        m_unread -= used;
    }
    return true;
}

void QoSimpleSocket::ReportLoss() {
    if (m_previousState != kNetReady) return;
    SetState(kNetClosing);
    OnDisconnect(m_reason);
}

bool QoSimpleSocket::IsDue() const {
    return m_closing && QoTime::IsReached(m_deadline, QoTime::nowMSecond);
}

void QoSimpleSocket::CloseWhenDue() {
    if (m_socket < 0 || !IsDue()) return;
    if (m_state != kNetClosing) Fail(kClosedByOwner);
    ReportLoss();
    QoCloseSocket(m_socket);
    m_socket = -1;
    std::vector<char>().swap(m_incoming);
    m_deadline = QoTime::nowMSecond + kDeleteDelayMs;
}

bool QoListenSocket::Listen(const char* address, uint16_t port, QoSocketWatch& watch) {
    m_socket = QoListen(address, port);
    if (m_socket < 0) return false;
    const bool started = m_thread.Start(m_socket, watch, [this](int socket) {
        const QoLockGuard lock(m_mutex);
        m_accepted.push_back(socket);
    });
    if (!started) Close();
    return started;
}

uint16_t QoListenSocket::GetPort() const {
    QoSocketAddress local;
    QoGetLocalAddress(m_socket, local);
    return local.port;
}

std::vector<int> QoListenSocket::TakeAccepted() {
    const QoLockGuard lock(m_mutex);
    return std::exchange(m_accepted, {});
}

void QoListenSocket::Close() {
    if (m_socket < 0) return;
    m_thread.Stop();
    QoCloseSocket(m_socket);
    m_socket = -1;
    for (const int socket : TakeAccepted()) QoCloseSocket(socket);
}

std::shared_ptr<QoListenSocket> Qo_NetSimple::Listen(const char* address, uint16_t port,
                                                     QoListenSocket::Factory factory) {
    auto listening = std::make_shared<QoListenSocket>(std::move(factory));
    if (!listening->Listen(address, port, m_watch)) return nullptr;
    m_listening.push_back(listening);
    return listening;
}

void Qo_NetSimple::Add(std::unique_ptr<QoSimpleSocket> socket) {
    m_sockets.push_back(std::move(socket));
}

// These loops use indices, because the callbacks may add sockets and listen.
void Qo_NetSimple::Tick() {
    AddAccepted();
    const size_t count = m_sockets.size();
    for (size_t i = 0; i < count; ++i) m_sockets[i]->Tick();
    for (size_t i = 0; i < count; ++i) m_sockets[i]->CloseWhenDue();
    DeleteClosed();
}

void Qo_NetSimple::AddAccepted() {
    for (size_t i = 0; i < m_listening.size(); ++i) {
        const std::shared_ptr<QoListenSocket> listening = m_listening[i];
        for (const int descriptor : listening->TakeAccepted()) {
            std::unique_ptr<QoSimpleSocket> socket = listening->m_factory();
            if (socket->Init(descriptor, listening)) Add(std::move(socket));
        }
    }
    m_listening.erase(std::remove_if(m_listening.begin(), m_listening.end(),
                                     [](const auto& listening) { return !listening->IsListening(); }),
                      m_listening.end());
}

void Qo_NetSimple::DeleteClosed() {
    const auto isAlive = [](const auto& socket) { return socket->m_socket >= 0 || !socket->IsDue(); };
    const auto dead = std::partition(m_sockets.begin(), m_sockets.end(), isAlive);
    // Removed from the list first, because a destructor may add sockets.
    const std::vector<std::unique_ptr<QoSimpleSocket>> deleted(std::make_move_iterator(dead),
                                                               std::make_move_iterator(m_sockets.end()));
    m_sockets.erase(dead, m_sockets.end());
}

void Qo_NetSimple::Exit() {
    for (const auto& listening : std::exchange(m_listening, {})) listening->Close();
    const auto sockets = std::exchange(m_sockets, {});  // their destructors may still use the engine
}

}  // namespace qo_lib
