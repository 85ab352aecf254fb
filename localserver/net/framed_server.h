#pragma once

#include <map>
#include <memory>

#include "localserver/net/link.h"
#include "qo_lib/net_server.h"

namespace localserver {

// A line of a server's table of commands. The handler answers false when it cannot read or does not allow the command.
template <class Owner>
struct Request {
    int id;
    bool (Owner::*handler)(Link& link, QoPacket& in);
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

    // Handles the commands of a packet in turn. After one that fails, the next cannot be found.
    template <class Id, class Owner, size_t kCount>
    static bool Dispatch(Owner* owner, const Request<Owner> (&requests)[kCount], Link& link, QoPacket& in) {
        while (in.GetUnreadSize() > 0 && link.IsOpen()) {
            Id id = 0;
            if ((in << id).IsError()) return false;
            const auto* request = std::find_if(requests, requests + kCount, [id](const auto& r) { return r.id == id; });
            if (request == requests + kCount || !(owner->*request->handler)(link, in)) return false;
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
