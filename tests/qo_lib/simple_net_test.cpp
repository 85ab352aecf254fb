#include "qo_lib/simple_net.h"

#include <string_view>

#include "tests/qo_lib/simple_net_fixture.h"

namespace qo_lib {
namespace {

// What became of one socket; it outlives the socket.
struct Journal {
    int connected = -1;
    std::vector<int> losses;
    std::vector<std::string> offers;
    bool alive = true;
};

class TestSocket : public QoSimpleSocket {
public:
    explicit TestSocket(Journal& journal) : m_journal(journal) {}
    ~TestSocket() override { m_journal.alive = false; }

    void OnConnect(int code) override {
        m_journal.connected = code;
        if (onConnect) onConnect(*this);
    }
    void OnDisconnect(int reason) override {
        m_journal.losses.push_back(reason);
        if (onDisconnect) onDisconnect(*this);
    }
    int OnRecv(const char* bytes, int length) override {
        m_journal.offers.emplace_back(bytes, length);
        return onReceive ? onReceive(*this, m_journal.offers.back()) : length;
    }

    std::function<void(TestSocket&)> onConnect;
    std::function<void(TestSocket&)> onDisconnect;
    std::function<int(TestSocket&, const std::string&)> onReceive;

private:
    Journal& m_journal;
};

// One connection through the engine, both of its ends being plain sockets.
class SimpleSocketTest : public SimpleNetTest {
protected:
    void SetUp() override {
        m_listening = Engine().Listen("127.0.0.1", 0, [this] {
            auto socket = std::make_unique<TestSocket>(m_serverJournal);
            m_server = socket.get();
            if (m_prepareServer) m_prepareServer(*socket);
            return socket;
        });
        ASSERT_TRUE(m_listening);
    }

    TestSocket* StartClient(Journal& journal, uint16_t port) {
        auto socket = std::make_unique<TestSocket>(journal);
        TestSocket* client = socket.get();
        EXPECT_TRUE(socket->Init("localhost", 0) && socket->Connect("127.0.0.1", port));
        Engine().Add(std::move(socket));
        return client;
    }

    void Connect() {
        m_clientJournal.connected = m_serverJournal.connected = -1;
        m_client = StartClient(m_clientJournal, m_listening->GetPort());
        ASSERT_TRUE(TickUntil([&] { return m_clientJournal.connected == 0 && m_serverJournal.connected == 0; }));
    }

    void Send(TestSocket& socket, std::string_view text) {
        EXPECT_TRUE(socket.PushData(text.data(), static_cast<int>(text.size())));
    }

    std::shared_ptr<QoListenSocket> m_listening;
    std::function<void(TestSocket&)> m_prepareServer;
    Journal m_serverJournal, m_clientJournal;
    std::vector<Journal> m_moreJournals = std::vector<Journal>(100);
    TestSocket* m_server = nullptr;
    TestSocket* m_client = nullptr;
};

TEST_F(SimpleSocketTest, CarriesBytesUntilOneSideCloses) {
    m_prepareServer = [this](TestSocket& server) {
        server.onReceive = [this](TestSocket& socket, const std::string& text) {
            Send(socket, "echo " + text);
            return static_cast<int>(text.size());
        };
    };
    Connect();
    EXPECT_EQ(m_server->GetRemoteAddress().text, "127.0.0.1");
    EXPECT_EQ(m_client->GetRemoteAddress().port, m_listening->GetPort());
    Send(*m_client, "hello");
    ASSERT_TRUE(TickUntil([&] { return !m_clientJournal.offers.empty(); }));
    EXPECT_EQ(m_clientJournal.offers.front(), "echo hello");

    m_client->Close(500);
    Pass(499);
    EXPECT_TRUE(m_clientJournal.losses.empty());
    Pass(1);
    EXPECT_FALSE(m_client->PushData("late", 4));
    ASSERT_TRUE(TickUntil([&] { return !m_serverJournal.losses.empty(); }));
    Pass(9999);
    EXPECT_TRUE(m_clientJournal.alive);
    Pass(1);
    EXPECT_FALSE(m_clientJournal.alive);
    EXPECT_FALSE(m_serverJournal.alive);
    EXPECT_EQ(m_clientJournal.losses, std::vector<int>{kClosedByOwner});
    EXPECT_EQ(m_serverJournal.losses, std::vector<int>{kClosedByPeer});
}

TEST_F(SimpleSocketTest, OffersUnusedBytesAgain) {
    Connect();
    m_server->onReceive = [](TestSocket&, const std::string& text) { return text.size() < 5 ? 0 : 3; };
    Send(*m_client, "abc");
    ASSERT_TRUE(TickUntil([&] { return !m_serverJournal.offers.empty(); }));
    Tick();
    EXPECT_EQ(m_serverJournal.offers, (std::vector<std::string>{"abc", "abc"}));
    Send(*m_client, "defgh");
    ASSERT_TRUE(TickUntil([&] { return m_serverJournal.offers.back() == "gh"; }));
    const std::vector<std::string>& offers = m_serverJournal.offers;
    EXPECT_EQ(std::vector<std::string>(offers.end() - 3, offers.end()),
              (std::vector<std::string>{"abcdefgh", "defgh", "gh"}));
}

TEST_F(SimpleSocketTest, EndsWithTheReasonOfTheLoss) {
    Connect();
    Pass(90000);
    Tick();
    EXPECT_TRUE(m_serverJournal.losses.empty());
    Pass(1);
    Tick();
    EXPECT_EQ(m_serverJournal.losses, std::vector<int>{kClosedSilent});

    Connect();
    m_server->onReceive = [](TestSocket&, const std::string&) { return -1; };
    Send(*m_client, "nonsense");
    ASSERT_TRUE(TickUntil([&] { return m_serverJournal.losses.size() == 2; }));
    EXPECT_EQ(m_serverJournal.losses.back(), kClosedBadData);
}

TEST_F(SimpleSocketTest, RefusesWhatItsBufferCannotHold) {
    Connect();
    const std::string text(QoSimpleSocket::kBufferSize, 'x');
    EXPECT_FALSE(m_client->PushData(text.data(), QoSimpleSocket::kBufferSize));
    EXPECT_TRUE(m_client->PushData(text.data(), QoSimpleSocket::kBufferSize - 1));
    EXPECT_FALSE(m_client->PushData(text.data(), 1));
    ASSERT_TRUE(TickUntil([&] {
        size_t received = 0;
        for (const std::string& offer : m_serverJournal.offers) received += offer.size();
        return received == text.size() - 1;
    }));
}

TEST_F(SimpleSocketTest, TellsAFailedConnectionAndNoLoss) {
    const uint16_t port = m_listening->GetPort();
    m_listening->Close();
    StartClient(m_clientJournal, port);
    ASSERT_TRUE(TickUntil([&] { return m_clientJournal.connected != -1; }));
    EXPECT_EQ(m_clientJournal.connected, kConnectError);
    Tick();
    Pass(10000);
    EXPECT_FALSE(m_clientJournal.alive);
    EXPECT_TRUE(m_clientJournal.losses.empty());
}

TEST_F(SimpleSocketTest, CallbacksMayCloseAndAddSockets) {
    m_prepareServer = [&](TestSocket& server) {
        server.onConnect = [&](TestSocket& socket) { Send(socket, "welcome"); };
        server.onDisconnect = [](TestSocket& socket) { socket.Close(); };
    };
    Connect();
    m_client->onReceive = [&](TestSocket& client, const std::string&) {
        for (Journal& journal : m_moreJournals) StartClient(journal, m_listening->GetPort());
        client.Close();
        return 1;
    };
    ASSERT_TRUE(TickUntil([&] { return m_moreJournals.back().connected == 0; }));
    EXPECT_EQ(m_clientJournal.offers, std::vector<std::string>{"welcome"});
    EXPECT_EQ(m_clientJournal.losses, std::vector<int>{kClosedByOwner});
}

TEST_F(SimpleSocketTest, EngineEndsWithOpenSocketsAndStartsAgain) {
    Connect();
    const uint16_t port = m_listening->GetPort();
    QoBase::Instance().Exit();
    EXPECT_FALSE(m_serverJournal.alive || m_clientJournal.alive || m_listening->IsListening());

    StartEngines();
    m_listening = Engine().Listen("127.0.0.1", port, [this] { return std::make_unique<TestSocket>(m_serverJournal); });
    ASSERT_TRUE(m_listening);
    EXPECT_FALSE(Engine().Listen("127.0.0.1", port, nullptr));
    Connect();
}

}  // namespace
}  // namespace qo_lib
