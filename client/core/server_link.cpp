/*
 * Runs the connection to the server, one at a time, and keeps track of the requests that go over
 * it. Connect opens a connection, and the On... callbacks then move the state from connecting
 * through greeting to up, or back to down. Send passes a request straight to the connection or
 * puts it into the user's buffer, and notes the reply that the player awaits. Requests of
 * SendUntilAnswered are kept apart, so that SendKept can repeat them on a later connection.
 */
#include "client/core/server_link.h"

#include <optional>

#include "client/core/client_events.h"
#include "client/core/connections.h"
#include "common/model/user/user.h"
#include "common/world/events.h"
#include "common/world/game_host.h"
#include "common/world/game_system.h"
#include "qo_lib/packet.h"

using qo_lib::Qo_NetClient;
using qo_lib::QoPacket;

namespace {

constexpr uint32_t kReplacedLingerMs = 5000;
constexpr uint32_t kExitLingerMs = 1000;
constexpr int kHandlingMs = 500;           // for a server to handle a request; the taps of a double tap are closer
constexpr int kUnknownRoundTripMs = 1000;  // until the connection has measured its own

int64_t BytesOf(const Qo_NetClient& connection) {
    return connection.GetSent().bytes + connection.GetReceived().bytes;
}

// How long the answer to a request can still be on its way.
uint32_t AnswerMs(const Qo_NetClient& connection) {
    const int roundTripMs = connection.GetRoundTripTime();
    // A measured round trip of 80 ms gives 580, and an unmeasured one 1500.
    return static_cast<uint32_t>((roundTripMs > 0 ? roundTripMs : kUnknownRoundTripMs) + kHandlingMs);
}

// The index in the head of a game system's request; nothing for any other message.
std::optional<int16_t> SystemOf(QoPacket& request) {
    // Reads through a packet of its own, which leaves the reading position of the request alone.
    QoPacket head;
    head.BeginRead(request.GetData(), request.GetDataSize());
    int16_t message = 0;
    int16_t system = 0;
    head << message << system;
    return message == kGameSystemMessage && !head.IsError() ? std::optional(system) : std::nullopt;
}

}  // namespace

bool CServerLink::Connect() {
    Close(kReplacedLingerMs);
    // The replaced connection is then neither the current nor the dismissed one, so its late
    // OnDisconnect can't disturb the new attempt.
    m_dismissed = nullptr;

    Qo_NetClient* const connection = OpenConnection(*this);
    m_connection = connection;
    m_state = EState::kConnecting;
    if (connection && connection->Connect(address.host.c_str(), address.port)) return true;
    // A refusal has been reported by now, but a missing socket or an unknown host hasn't.
    if (m_connection == connection) Fail(qo_lib::kConnectError);
    return false;
}

void CServerLink::Disconnect() {
    // Remembered so that OnDisconnect still announces the end of a connection that was closed on
    // purpose.
    if (m_connection) m_dismissed = m_connection;
    Close(0);
}

void CServerLink::Shutdown() {
    Close(kExitLingerMs);
    m_dismissed = nullptr;
    m_awaited = {};
    m_awaitedInBuffer.clear();
    m_kept.clear();
    hold = false;
    autoReconnect = true;
}

void CServerLink::Close(uint32_t lingerMs) {
    CloseConnection(m_connection, lingerMs);
    m_state = EState::kDown;
    // Only replies to requests already sent are given up. Those for requests in the user's buffer
    // stay, since the buffer can still be sent.
    m_awaited.ForgetSent();
    m_unanswered.ForgetAll();
}

void CServerLink::Fail(int error) {
    // Closes before the broadcast, so that a listener may call Connect at once without its new
    // connection being closed here.
    Close(0);
    Broadcast(CEV_CONNECTSERVER_FAILED, error);
    qo_lib::qoLog().Info("OnConnect failed");
}

bool CServerLink::Send(QoPacket& request, int16_t replyId, ERefusal refusal, std::optional<int16_t> replySystem) {
    if (request.IsError()) return false;  // it has overflowed, and the server would read a part of it
    const bool direct = SendsAtOnce();
    const std::optional<int16_t> system = SystemOf(request);
    const std::string bytes(request.GetData(), static_cast<size_t>(request.GetDataSize()));
    // Only a system's request that goes out directly and awaits no reply is checked for repeats.
    const bool isTap = direct && system && replyId == 0;
    const int64_t heard = direct ? m_connection->GetReceived().bytes : 0;
    // A repeat is dropped, but the caller is told that it succeeded.
    if (isTap && m_unanswered.IsRepeat(*system, bytes, AnswerMs(*m_connection), heard)) return true;
    // Without a connection to send on, the request needs a user to buffer it; with neither, Send
    // returns false.
    const bool taken = direct ? m_connection->SendPacket(request) : GetUser() && GetUser()->PushInBuffer(&request);
    if (taken && direct && system) m_unanswered.Add(*system, bytes, heard);
    if (!taken || replyId == 0) return taken;

    using ERequest = CAwaitedReplies::ERequest;
    // The reply is expected from the given system, else from the one in the request's head, else
    // from 0.
    m_awaited.Add(replySystem.value_or(system.value_or(0)), replyId, direct ? ERequest::kSent : ERequest::kBuffered,
                  refusal);
    const int size = request.GetDataSize();
    // The request was just appended, so it starts at the new total less its size: 300 bytes after
    // adding 40 give offset 260.
    if (!direct) m_awaitedInBuffer.push_back({GetUser()->GetBufferedBytes() - size, size});
    return true;
}

bool CServerLink::SendUntilAnswered(QoPacket& request, int16_t replySystem, int16_t replyId) {
    if (request.IsError()) return false;
    // A newer request that awaits the same reply replaces the older one.
    m_kept[{replySystem, replyId}].assign(request.GetData(), static_cast<size_t>(request.GetDataSize()));
    // The result doesn't matter, since the request is kept and SendKept can send it again.
    if (SendsAtOnce()) m_connection->SendPacket(request);
    return true;
}

void CServerLink::SendKept() const {
    if (!SendsAtOnce()) return;
    for (const auto& [reply, request] : m_kept) {
        m_connection->SendPacket({request.data(), static_cast<int>(request.size())});
    }
}

bool CServerLink::SendNow(const QoPacket& packet) {
    if (!IsReady() || !m_connection->SendPacket(packet)) return false;
    // Unless hold is set, the buffered requests now count as sent, and their offsets in the buffer
    // no longer apply.
    if (!hold) {
        m_awaited.MarkAllSent();
        m_awaitedInBuffer.clear();
    }
    return true;
}

bool CServerLink::GiveUpWaiting() {
    m_awaited.ForgetAll();
    const bool anyBuffered = !m_awaitedInBuffer.empty();
    // Goes from the last to the first, because taking bytes out moves whatever lies behind them.
    // With requests at 0 and 40, removing the first one first would make the offset 40 wrong.
    for (; !m_awaitedInBuffer.empty(); m_awaitedInBuffer.pop_back()) {
        if (GetUser()) GetUser()->TakeFromBuffer(m_awaitedInBuffer.back().offset, m_awaitedInBuffer.back().size);
    }
    return anyBuffered;
}

SNetInfo CServerLink::GetNetInfo() const {
    if (!m_connection) return {};
    const qo_lib::QoNetTraffic& sent = m_connection->GetSent();
    const qo_lib::QoNetTraffic& received = m_connection->GetReceived();
    return {m_connection->GetRoundTripTime(),
            sent.frames,
            received.frames,
            static_cast<int32_t>(sent.bytes),
            static_cast<int32_t>(received.bytes),
            sent.bytesLastSecond,
            received.bytesLastSecond};
}

int64_t CServerLink::GetNetBytes() const {
    // The bytes of ended connections were added up in OnDisconnect; only the current one has to be
    // asked.
    return m_closedBytes + (m_connection ? BytesOf(*m_connection) : 0);
}

void CServerLink::OnConnect(Qo_NetClient* connection, int error) {
    if (connection != m_connection) return;
    if (error != qo_lib::kConnectReady) return Fail(error);

    m_state = EState::kGreeting;
    Broadcast(CEV_CONNECTSERVER_OK);
    // A listener may have closed or replaced the connection during the broadcast, and then the
    // state must not become up.
    if (connection == m_connection) m_state = EState::kUp;
    qo_lib::qoLog().Info("OnConnect ok");
}

void CServerLink::OnDisconnect(Qo_NetClient* connection, int) {
    // Comes before the check, so that the traffic of replaced connections counts too.
    m_closedBytes += BytesOf(*connection);
    if (connection != m_connection && connection != m_dismissed) return;
    // A peer that disconnects before it is ready was never reported as connected.
    if (m_state == EState::kConnecting) return Fail(qo_lib::kConnectRefused);

    // Cleared with the connection before the broadcast, so that listeners find the link down and
    // may connect again.
    m_dismissed = nullptr;
    Close(0);
    Broadcast(CEV_DISCONNECT_SERVER);
    qo_lib::qoLog().Info("OnDisconnect");
}

void CServerLink::OnReceive(Qo_NetClient* connection, QoPacket& packet) {
    if (connection != m_connection) return;
    int16_t id = 0;
    // A packet can hold several messages. The loop ends when no further id can be read, when the
    // dispatcher returns false, or when a handler has read past the end.
    while (packet.ReadShort(id) && m_dispatch(id, packet) && !packet.IsError()) {
    }
}
