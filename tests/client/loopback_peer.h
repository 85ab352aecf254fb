#pragma once

#include <string>
#include <vector>

#include "client/core/connections.h"
#include "common/protocol/login_server.h"
#include "qo_lib/net.h"
#include "qo_lib/net_server.h"
#include "qo_lib/time.h"
#include "tests/common/packet_bytes.h"

// A server that only sends what the test tells it to. It uses the running client's network device, and is ticked and
// ended together with that.
class LoopbackPeer : private qo_lib::Qo_NetServerNotify {
public:
    LoopbackPeer() {
        qo_lib::Qo_NetServer* server = NetDevice()->CreateServer();
        if (server->Init("127.0.0.1", 0, this)) server->GetLocalAddr(nullptr, &m_port);
    }

    SServerAddress Address() const { return {"127.0.0.1", static_cast<uint16_t>(m_port)}; }
    bool HasClient() const { return m_client != nullptr; }

    // Both are for the newest connection.
    bool Send(const std::string& bytes, bool flush = true) {
        return m_client && m_client->SendPacket({bytes.data(), static_cast<int>(bytes.size())}, flush);
    }
    // What the client then takes for its round trip.
    bool SendRoundTrip(uint32_t ms) {
        constexpr int16_t kPong = 3;
        const std::string pong = Bytes(kPong, qo_lib::QoTime::Milliseconds() - ms);
        return m_client && m_client->SendPacket({pong.data(), static_cast<int>(pong.size())}, true, true);
    }
    void Drop() {
        if (m_client) m_client->Close(0);
    }

    std::vector<std::string> received;

private:
    void OnConnect(qo_lib::Qo_NetServer*, qo_lib::Qo_NetClient* connection) override { m_client = connection; }
    void OnDisconnect(qo_lib::Qo_NetServer*, qo_lib::Qo_NetClient* connection, int) override {
        if (connection == m_client) m_client = nullptr;
    }
    void OnReceive(qo_lib::Qo_NetServer*, qo_lib::Qo_NetClient*, qo_lib::QoPacket& packet) override {
        received.push_back(BytesOf(packet));
    }

    int m_port = 0;
    qo_lib::Qo_NetClient* m_client = nullptr;
};
