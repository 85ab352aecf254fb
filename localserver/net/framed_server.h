#pragma once

#include <algorithm>
#include <functional>
#include <map>
#include <memory>
#include <type_traits>

#include "localserver/net/link.h"
#include "qo_lib/net_server.h"

namespace localserver {

// A line of a server's table of requests. The handler takes the link, then the request's fields, and runs only when all
// have been read. It answers false when it doesn't allow the request.
template <class Owner>
struct Request {
    template <class... Fields, class... Taken>
    Request(const Message<Fields...>& message, bool (Owner::*function)(Link&, Taken...))
        : id(message.id), handler([function](Owner& owner, Link& link, QoPacket& in) {
              MessageFields<Fields...> fields;
              const auto handle = [&](auto&&... field) { return (owner.*function)(link, std::move(field)...); };
              return fields.Read(in) && fields.Give(handle) && fields.IsWholeRead(in);
          }) {
        static_assert((std::is_same_v<Fields, std::decay_t<Taken>> && ...), "the request has other fields");
    }

    int id;
    std::function<bool(Owner& owner, Link& link, QoPacket& in)> handler;
};

// Listens on the loopback address and keeps a link for each connection; a subclass handles their packets.
class FramedServer : private qo_lib::Qo_NetServerNotify {
public:
    FramedServer(Faults& faults, bool knowsCloseReasons) : m_faults(faults), m_knowsCloseReasons(knowsCloseReasons) {}
    ~FramedServer() override;

    bool Listen(uint16_t port);
    void Shut();  // ends all links; GetPort still returns the old port
    bool IsListening() const { return m_server; }
    uint16_t GetPort() const { return m_port; }

    bool HasNews() const;  // a command has come or been sent since the last Transmit
    void Transmit();
    void Withdraw(const std::string& reason);  // of all links

protected:
    virtual void OnPacket(Link& link, QoPacket& in) = 0;

    // Handles the requests of a packet in turn. After one that fails, the next cannot be found.
    template <class Id, class Owner, size_t kCount>
    static bool Dispatch(Owner* owner, const Request<Owner> (&requests)[kCount], Link& link, QoPacket& in) {
        while (in.GetUnreadSize() > 0 && link.IsOpen()) {
            Id id = 0;
            if ((in << id).IsError()) return false;
            const auto* request = std::find_if(requests, requests + kCount, [id](const auto& r) { return r.id == id; });
            if (request == requests + kCount || !request->handler(*owner, link, in)) return false;
        }
        return true;
    }

private:
    void OnConnect(qo_lib::Qo_NetServer*, qo_lib::Qo_NetClient* connection) override;
    void OnDisconnect(qo_lib::Qo_NetServer*, qo_lib::Qo_NetClient* connection, int reason) override;
    void OnReceive(qo_lib::Qo_NetServer*, qo_lib::Qo_NetClient* connection, QoPacket& command) override;

    Faults& m_faults;
    const bool m_knowsCloseReasons;
    qo_lib::Qo_NetServer* m_server = nullptr;  // the network device owns it
    uint16_t m_port = 0;
    bool m_hasHeard = false;
    std::map<qo_lib::Qo_NetClient*, std::shared_ptr<Link>> m_links;
};

}  // namespace localserver
