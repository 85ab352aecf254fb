#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <type_traits>
#include <utility>

#include "common/world/message.h"
#include "localserver/local_servers.h"

namespace qo_lib {
class Qo_NetClient;
}

namespace localserver {

class Faults;
using qo_lib::QoPacket;

std::string BytesOf(const QoPacket& packet);  // empty for one that could not be written

// A message as it travels; empty when it could not be written.
template <class Message, class... Given>
std::string Packed(const Message& message, const Given&... given) {
    QoPacket packet(QoPacket::kMaxBinaryLength);
    return BytesOf(WriteMessage(packet, message, given...));
}

// A server's end of one connection. Faults are applied here.
//
// Its users share it, and can check with IsOpen whether it has ended. An ended link sends nothing. Everything is sent
// with the next Transmit.
class Link : public std::enable_shared_from_this<Link> {
public:
    Link(qo_lib::Qo_NetClient& connection, Faults& faults, bool knowsCloseReasons)
        : m_connection(&connection), m_faults(faults), m_knowsCloseReasons(knowsCloseReasons) {}

    bool IsOpen() const { return m_connection && !m_closing; }

    // False from the second call on: for a server at which a connection has one request.
    bool TakeTurn() { return !std::exchange(m_turnTaken, true); }

    void Send(std::string bytes);               // one that fits no frame ends the link, with a reason
    void Answer(Step step, std::string bytes);  // as Send, unless a fault is due at this step
    // The same for a message: link.Send(s2c::kWaiting, place)
    template <class Message, class... Given, class = std::enable_if_t<std::is_base_of_v<MessageNumber, Message>>>
    void Send(const Message& message, const Given&... given) {
        Send(Packed(message, given...));
    }
    template <class Message, class... Given, class = std::enable_if_t<std::is_base_of_v<MessageNumber, Message>>>
    void Answer(Step step, const Message& message, const Given&... given) {
        Answer(step, Packed(message, given...));
    }

    void Close();  // after everything that has been sent
    void CloseWithReason(const std::string& reason);
    void Abort();

    bool HasNews() const { return m_hasNews; }  // since the last Transmit
    void SetNews(bool hasNews) { m_hasNews = hasNews; }
    void Transmit();
    void Withdraw(const std::string& reason);  // it ends, and nothing but the reason leaves any more

private:
    void Queue(std::string bytes);
    void TransmitHalf(const std::string& bytes);

    qo_lib::Qo_NetClient* m_connection;  // null after the end
    Faults& m_faults;
    const bool m_knowsCloseReasons;
    bool m_closing = false;
    bool m_turnTaken = false;
    bool m_silent = false;
    bool m_hasNews = false;
    std::optional<uint32_t> m_delayedUntil;
    std::deque<std::string> m_outbox;
    size_t m_outboxBytes = 0;
    std::optional<std::string> m_overtaken;
    std::optional<std::string> m_cut;  // half of its frame is the last thing to leave
};

}  // namespace localserver
