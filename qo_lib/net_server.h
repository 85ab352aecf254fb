#pragma once

#include "qo_lib/net_client.h"
#include "qo_lib/net_client_set.h"

namespace qo_lib {

class Qo_NetServer;

// The owner of a server. As with connections, a callback may close everything and destroy the owner.
class Qo_NetServerNotify {
public:
    Qo_NetServerNotify() = default;
    Qo_NetServerNotify(const Qo_NetServerNotify&) = delete;
    Qo_NetServerNotify& operator=(const Qo_NetServerNotify&) = delete;
    virtual ~Qo_NetServerNotify() = default;

    virtual void OnConnect(Qo_NetServer* server, Qo_NetClient* connection) = 0;
    virtual void OnDisconnect(Qo_NetServer* server, Qo_NetClient* connection, int reason) = 0;
    virtual void OnReceive(Qo_NetServer* server, Qo_NetClient* connection, QoPacket& command) = 0;

private:
    friend class Qo_NetServer;
    const std::shared_ptr<Qo_NetServerNotify> m_self{this, [](Qo_NetServerNotify*) {}};
};

// Listens for framed connections, sends each its scrambling seed and passes its commands on.
//
// The device creates it and deletes it after Close. Connections are accepted on a separate thread;
// everything else, including callbacks, happens in the device's tick.
class Qo_NetServer final : public Qo_NetSocket, private Qo_NetClientNotify {
public:
    Qo_NetServer(QoFramePool& frames, QoSocketWatch& watch);
    ~Qo_NetServer() override;

    // "0.0.0.0" means any address, and port 0 any free port, which GetLocalAddr returns.
    bool Init(const char* address, int port, Qo_NetServerNotify* notify);
    void SetSeedSwitch(bool on) { m_seeding = on; }  // off: new connections are not scrambled
    uint32_t ComputeSeed() const;

    void CloseClient(Qo_NetClient* connection, uint32_t lingerMs);
    void Close(uint32_t lingerMs);  // ends all connections at once; the server object exists for that long

    void Tick() override;
    bool IsDeletable() const;

private:
    void AcceptWaiting();
    void OnConnect(Qo_NetClient*, int) override {}
    void OnDisconnect(Qo_NetClient* connection, int reason) override;
    void OnReceive(Qo_NetClient* connection, QoPacket& command) override;
    Qo_NetServerNotify* Notify() const { return m_notify.lock().get(); }

    QoFramePool& m_frames;
    QoSocketWatch& m_watch;
    std::weak_ptr<Qo_NetServerNotify> m_notify;
    Qo_NetClientSet m_connections;
    QoFastQueue<Qo_NetClient*> m_waiting;  // accepted, but not yet taken over
    QoAcceptThread m_acceptThread;
    bool m_seeding = true;
    bool m_ticking = false;
    bool m_closing = false;
    uint32_t m_deadline = 0;
};

}  // namespace qo_lib
