/*
 * Queues commands for one connection and sends them in Transmit, so that faults can delay, cut,
 * reorder or swallow them. Answer takes a fault for its step and usually ends in Send, which
 * checks the command and queues it. Close only sets a mark that Transmit acts on, while Abort ends
 * the connection at once and drops the queue.
 */
#include "localserver/net/link.h"

#include <algorithm>
#include <utility>

#include "common/protocol/game_server.h"
#include "localserver/net/faults.h"
#include "qo_lib/frame.h"
#include "qo_lib/log.h"
#include "qo_lib/net_client.h"
#include "qo_lib/time.h"

namespace localserver {
namespace {

using qo_lib::QoTime;

constexpr size_t kMaxOutboxBytes = 4 << 20;

QoPacket PacketOf(const std::string& bytes) {
    return QoPacket(bytes.data(), static_cast<int>(bytes.size()));
}

}  // namespace

// A packet with an error gives an empty string, which Send rejects.
std::string BytesOf(const QoPacket& packet) {
    if (packet.IsError()) return {};
    return {packet.GetData(), static_cast<size_t>(packet.GetDataSize())};
}

void Link::Send(std::string bytes) {
    if (!IsOpen() || m_silent) return;
    // A client that has missed a command must not play on.
    if (bytes.empty() || bytes.size() > QoPacket::kMaxBinaryLength) {
        qo_lib::qoLog().Error("a command cannot be written, or is too long for a frame");
        return CloseWithReason("a command cannot be sent");
    }
    Queue(std::move(bytes));
    // An answer held back by kOutOfOrder goes right behind this one: with A held, sending B queues
    // B, then A.
    if (m_overtaken) Queue(*std::exchange(m_overtaken, std::nullopt));
    // The queue grows while the client reads too slowly or a delay holds it; beyond 4 MiB the link
    // ends.
    if (m_outboxBytes <= kMaxOutboxBytes) return;
    qo_lib::qoLog().Error("a client does not take its commands");
    Abort();
}

void Link::Queue(std::string bytes) {
    m_hasNews = true;
    m_outboxBytes += bytes.size();
    m_outbox.push_back(std::move(bytes));
}

void Link::Answer(Step step, std::string bytes) {
    if (!IsOpen()) return;
    const std::optional<Fault> fault = m_faults.Take(step);
    if (!fault || bytes.empty()) return Send(std::move(bytes));

    const auto value = static_cast<uint32_t>(std::max(fault->value, 0));
    switch (fault->kind) {
        case Fault::kRefuse:
            return CloseWithReason("refused");
        case Fault::kDelay:
            m_delayedUntil = QoTime::nowMSecond + value;
            return Send(std::move(bytes));
        case Fault::kSilence:
            m_silent = true;
            return;
        case Fault::kCutCommand:
            // At least one byte stays, because Send takes an empty command for an error.
            return Send(bytes.substr(0, std::max(value, 1u)));
        case Fault::kCutFrame:
            m_cut = std::move(bytes);
            [[fallthrough]];
        case Fault::kDrop:
            // Transmit sends nothing during a delay and never ends a silent link, so both states
            // must go before closing.
            m_silent = false;
            m_delayedUntil.reset();
            return Close();
        case Fault::kOutOfOrder:
            // Only one answer is held at a time; a second one goes out and releases the first
            // behind it.
            if (m_overtaken) return Send(std::move(bytes));
            m_overtaken = std::move(bytes);
            return;
    }
}

void Link::Close() {
    m_closing = true;
}

void Link::CloseWithReason(const std::string& reason) {
    if (m_knowsCloseReasons) Send(s2c::kCloseReason, reason);
    Close();
}

void Link::Abort() {
    if (m_connection) std::exchange(m_connection, nullptr)->Close(0);
    m_outbox.clear();
    m_outboxBytes = 0;
}

void Link::Withdraw(const std::string& reason) {
    m_outbox.clear();
    m_outboxBytes = 0;
    m_overtaken.reset();
    // Send ignores a link that is closing, so the mark is lifted to let the reason through.
    m_closing = false;
    CloseWithReason(reason);
}

void Link::Transmit() {
    m_hasNews = false;
    // The delay holds the whole queue, and the closing too.
    if (m_delayedUntil && !QoTime::IsReached(*m_delayedUntil, QoTime::nowMSecond)) return;
    m_delayedUntil.reset();
    // What the connection has no room for waits for a later tick.
    for (; m_connection && !m_outbox.empty() && m_connection->SendPacket(PacketOf(m_outbox.front()));
         m_outbox.pop_front()) {
        m_outboxBytes -= m_outbox.front().size();
    }
    if (m_connection && m_cut) TransmitHalf(*m_cut);
    if (m_closing && !m_silent) Abort();
}

void Link::TransmitHalf(const std::string& bytes) {
    qo_lib::QoNetPacket frame;
    // Framed first, then halved and sent raw, so the client waits for a rest that never comes: of
    // 21 bytes it gets 10.
    if (frame.AddCmdPacket(PacketOf(bytes))) m_connection->SendUnframed(frame.GetData(), frame.GetTotalSize() / 2);
}

}  // namespace localserver
