#pragma once

#include <memory>
#include <vector>

#include "qo_lib/base.h"
#include "qo_lib/frame.h"
#include "qo_lib/net_client.h"
#include "qo_lib/net_client_set.h"
#include "qo_lib/socket_watch.h"

namespace qo_lib {

class Qo_NetServer;

// The engine "net": it creates, ticks and owns all framed connections and servers.
//
//     auto* device = static_cast<Qo_NetDevice*>(QoBase::Instance().GetEnginePtr("net"));
//     Qo_NetClient* connection = device->CreateClient();
//     if (!connection->Init("localhost", 0, this) || !connection->Connect(host, port)) connection->Close(0);
//
// Closed connections and servers are deleted ten seconds later, so that callbacks that are still running can use them.
class Qo_NetDevice final : public QoEngine {
public:
    Qo_NetDevice();
    ~Qo_NetDevice() override;

    bool Init(const QoIni&) override { return true; }
    void Exit() override;  // tells the owners that are still attached
    void Tick() override;
    const char* GetEngineName() const override { return "net"; }

    // The number has no effect.
    Qo_NetServer* CreateServer(int = 0);
    Qo_NetClient* CreateClient(int = 0);

    // Both ignore objects that the device doesn't own.
    void CloseClient(Qo_NetClient* client, uint32_t lingerMs);
    void CloseServer(Qo_NetServer* server, uint32_t lingerMs);

    bool AwaitsSeed() const { return m_clients.AwaitsSeed(); }  // a server hasn't greeted one of the clients yet
    QoSocketWatch& GetWatch() { return m_watch; }               // includes the connections that its servers accept

private:
    QoSocketWatch m_watch;
    QoFramePool m_frames;  // declared before the connections, because they hold frames until they are destroyed
    Qo_NetClientSet m_clients;
    std::vector<std::unique_ptr<Qo_NetServer>> m_servers;
};

}  // namespace qo_lib
