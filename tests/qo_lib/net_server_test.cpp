#include "qo_lib/net_server.h"

#include <netinet/in.h>

#include <algorithm>

#include "net_fixture.h"

using namespace qo_lib;

namespace {

// Notes what a server reports and answers every command with itself.
struct ServerLog : Qo_NetServerNotify {
    void OnConnect(Qo_NetServer*, Qo_NetClient* connection) override {
        connections.push_back(connection);
        Note(connection, "connect");
    }
    void OnDisconnect(Qo_NetServer*, Qo_NetClient* connection, int reason) override {
        Note(connection, "disconnect " + std::to_string(reason));
    }
    void OnReceive(Qo_NetServer*, Qo_NetClient* connection, QoPacket& command) override {
        const std::string text = Rest(command);
        connection->SendPacket(Command(text));
        Note(connection, "receive " + text);
    }
    void Note(Qo_NetClient* connection, const std::string& line) {
        lines.push_back(line);
        if (react) react(connection, line);
    }
    int Count(const std::string& line) const { return static_cast<int>(std::count(lines.begin(), lines.end(), line)); }

    Lines lines;
    std::vector<Qo_NetClient*> connections;
    std::function<void(Qo_NetClient*, const std::string&)> react;
};

class NetServerTest : public NetTest {
protected:
    void Listen(bool seeding = true) {
        m_server = m_device.CreateServer();
        m_server->SetSeedSwitch(seeding);
        ASSERT_TRUE(m_server->Init("0.0.0.0", 0, m_log.get()));
        ASSERT_TRUE(m_server->GetLocalAddr(nullptr, &m_port));
        ASSERT_NE(m_port, 0);
    }
    Qo_NetClient* Connect(Qo_NetClientNotify* owner) {
        Qo_NetClient* client = m_device.CreateClient();
        EXPECT_TRUE(client->Init("localhost", 0, owner));
        EXPECT_TRUE(client->Connect("localhost", m_port));
        return client;
    }
    // Connects one client for each log and waits until all are ready.
    std::vector<Qo_NetClient*> Connect(std::vector<ClientLog>& owners) {
        std::vector<Qo_NetClient*> clients;
        for (ClientLog& owner : owners) clients.push_back(Connect(&owner));
        EXPECT_TRUE(TickUntil([&] {
            return std::all_of(owners.begin(), owners.end(),
                               [](const ClientLog& owner) { return owner.Has("connect 0"); });
        }));
        return clients;
    }

    std::unique_ptr<ServerLog> m_log = std::make_unique<ServerLog>();
    Qo_NetServer* m_server = nullptr;
    int m_port = 0;
};

}  // namespace

TEST_F(NetServerTest, ExchangesCommandsWithAndWithoutScrambling) {
    for (const bool seeding : {true, false}) {
        Listen(seeding);
        std::vector<ClientLog> owners(1);
        Qo_NetClient* client = Connect(owners)[0];
        EXPECT_TRUE(client->SendPacket(Command("as long as it takes")));
        EXPECT_TRUE(TickUntil([&] { return owners[0].Has("receive as long as it takes"); }));
        client->Close(0);
        EXPECT_TRUE(TickUntil([&] { return m_log->lines.back() == "disconnect 1"; }));
    }
    const Lines once{"connect", "receive as long as it takes", "disconnect 1"};
    EXPECT_EQ(Lines(m_log->lines.begin(), m_log->lines.begin() + 3), once);
    EXPECT_EQ(Lines(m_log->lines.begin() + 3, m_log->lines.end()), once);
}

TEST_F(NetServerTest, HearsNothingMoreFromAClosedConnection) {
    Listen();
    std::vector<ClientLog> owners(1);
    Qo_NetClient* client = Connect(owners)[0];
    m_log->connections[0]->SendPacket(Command("you are out"));
    m_server->CloseClient(m_log->connections[0], 1000);
    Tick();
    client->SendPacket(Command("wait"));
    EXPECT_TRUE(TickUntil([&] { return owners[0].Has("receive you are out"); }));
    Pass(1000);
    EXPECT_TRUE(TickUntil([&] { return owners[0].Has("disconnect 1"); }));
    EXPECT_EQ(m_log->lines, (Lines{"connect", "disconnect 0"}));
}

TEST_F(NetServerTest, ClosesFromACallbackThatDestroysItsOwner) {
    Listen();
    std::vector<ClientLog> owners(5);
    const auto clients = Connect(owners);
    m_log->react = [&](Qo_NetClient*, const std::string& line) {
        if (line == "receive stop") {
            m_server->Close(0);
            EXPECT_EQ(m_log->Count("disconnect 0"), 5);
            m_log.reset();
        }
    };
    for (Qo_NetClient* client : clients) client->SendPacket(Command("stop"));
    EXPECT_TRUE(TickUntil([&] {
        return std::all_of(owners.begin(), owners.end(),
                           [](const ClientLog& owner) { return owner.Has("disconnect 1"); });
    }));
    Pass(10000);
}

TEST_F(NetServerTest, MisbehavingClientsDisturbNobody) {
    Listen();
    std::vector<ClientLog> owners(1);
    Qo_NetClient* client = Connect(owners)[0];

    const std::string attacks[] = {
        "GET / HTTP/1.1\r\n\r\n",                     // no frame
        std::string("\x54\0\1\0\6\0\1\1\2\3\4", 11),  // a seed, which only servers send
        std::string("\x54\0\1\0\1\2", 6),             // a system frame without its value
        std::string("\x53\0\1\xFF\xFF", 5),           // a frame that never ends
        "",
    };
    for (const std::string& attack : attacks) {
        const int socket = QoBindClient(nullptr, 0);
        ASSERT_TRUE(QoStartConnect(socket, htonl(INADDR_LOOPBACK), static_cast<uint16_t>(m_port)));
        const size_t accepted = m_log->connections.size();
        EXPECT_TRUE(TickUntil([&] { return m_log->connections.size() > accepted; }));
        EXPECT_EQ(QoSend(socket, attack.data(), static_cast<int>(attack.size())), static_cast<int>(attack.size()));
        Tick();
        QoCloseSocket(socket);
    }
    EXPECT_TRUE(TickUntil([&] { return m_log->Count("disconnect 1") + m_log->Count("disconnect 3") == 5; }));

    EXPECT_TRUE(client->SendPacket(Command("still here")));
    EXPECT_TRUE(TickUntil([&] { return owners[0].Has("receive still here"); }));
}

TEST_F(NetServerTest, ServesManyAtOnce) {
    constexpr int kClients = 200;
    constexpr int kCommands = 50;
    Listen();
    std::vector<ClientLog> owners(kClients);
    const auto clients = Connect(owners);
    for (int i = 0; i < kCommands; ++i) {
        for (Qo_NetClient* client : clients) client->SendPacket(Command("command " + std::to_string(i)), false);
        Tick();
    }
    EXPECT_TRUE(TickUntil([&] {
        return std::all_of(owners.begin(), owners.end(),
                           [](const ClientLog& owner) { return owner.lines.size() == kCommands + 1; });
    }));
    EXPECT_TRUE(owners[7].Has("receive command 49"));
}

TEST_F(NetServerTest, DeviceStopsAndStartsAgain) {
    for (int run = 0; run < 2; ++run) {
        m_log->lines.clear();
        Listen();
        std::vector<ClientLog> owners(2);
        Connect(owners);
        // An owner that reconnects whenever it loses its connection.
        owners[0].react = [&](Qo_NetClient*, const std::string& line) {
            if (line == "disconnect 0") Connect(&owners[0]);
        };
        m_device.Exit();
        EXPECT_EQ(m_log->lines, (Lines{"connect", "connect", "disconnect 0", "disconnect 0"}));
        EXPECT_EQ(owners[0].lines, (Lines{"connect 0", "disconnect 0"}));
        EXPECT_EQ(owners[1].lines, (Lines{"connect 0", "disconnect 0"}));
    }
}
