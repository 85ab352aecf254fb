#include "qo_lib/net_client.h"

#include <sys/socket.h>

#include <algorithm>
#include <random>

#include "net_fixture.h"
#include "qo_lib/frame.h"
#include "qo_lib/frame_key.h"

using namespace qo_lib;

namespace {

std::string Number(uint32_t value) {
    QoPacket packet(4);
    packet << value;
    return {packet.GetData(), 4};
}

std::string Frame(char flags, const std::string& payload) {
    std::string head = {flags, 0, 1, static_cast<char>(payload.size() >> 8), static_cast<char>(payload.size())};
    return head + payload;
}

std::string System(char type, uint32_t value) {
    return Frame(0x54, std::string{0, type} + Number(value));
}

const std::string kNoSeed = System(1, 0);

// One connection whose peer is a plain socket that sends and receives exact bytes.
class NetClientTest : public NetTest {
protected:
    NetClientTest() : m_listener(QoListen("127.0.0.1", 0)) {
        EXPECT_TRUE(QoGetLocalAddress(m_listener, m_address));
        m_client = m_device.CreateClient();
        EXPECT_TRUE(m_client->Init("localhost", 0, &m_log));
    }
    ~NetClientTest() override {
        QoCloseSocket(m_listener);
        ClosePeer();
    }

    // Connects, and sends the first bytes of the server in one piece.
    void Start(const std::string& bytes) {
        ASSERT_TRUE(m_client->Connect("127.0.0.1", m_address.port));
        m_peer = accept(m_listener, nullptr, nullptr);
        QoSetTimeout(m_peer, 20);
        QoDisableBuffering(m_peer);
        Send(bytes);
    }
    void StartReady() {
        Start(kNoSeed);
        ASSERT_TRUE(TickUntil([&] { return m_log.Has("connect 0"); }));
    }

    void Send(const std::string& bytes) {
        ASSERT_EQ(send(m_peer, bytes.data(), bytes.size(), MSG_NOSIGNAL), static_cast<ssize_t>(bytes.size()));
    }
    std::string Read(size_t length) {
        std::string bytes(length, '\0');
        bytes.resize(static_cast<size_t>(std::max<ssize_t>(recv(m_peer, bytes.data(), length, MSG_WAITALL), 0)));
        return bytes;
    }
    void ClosePeer() {
        if (m_peer >= 0) QoCloseSocket(m_peer);
        m_peer = -1;
    }

    int m_listener;
    QoSocketAddress m_address;
    int m_peer = -1;
    ClientLog m_log;
    Qo_NetClient* m_client;
};

}  // namespace

TEST_F(NetClientTest, SendsPlainFramesWithoutASeed) {
    EXPECT_FALSE(m_client->SendPacket(Command("early")));
    StartReady();
    EXPECT_TRUE(m_client->SendPacket(Command("abcdef")));
    EXPECT_EQ(Read(11), std::string("\x52\0\1\0\6"
                                    "abcdef",
                                    11));

    std::string text;
    int port = 0;
    EXPECT_TRUE(m_client->GetRemoteAddr(&text, &port));
    EXPECT_EQ(text, "127.0.0.1");
    EXPECT_EQ(port, m_address.port);
    EXPECT_EQ(m_client->GetSent().bytes, 11);
}

TEST_F(NetClientTest, SeedAndScrambledCommandArriveTogether) {
    constexpr uint32_t kSeed = 0xCAFE1234;
    const QoFrameKey key = DeriveFrameKey(kSeed);
    QoNetPacket frame;
    frame.AddCmdPacket(Command("a scrambled command"));
    frame.SetSeq(1);
    frame.Encrypt(key.data(), 16);
    const std::string scrambled(frame.GetData(), static_cast<size_t>(frame.GetTotalSize()));

    Start(System(1, kSeed) + scrambled);
    EXPECT_TRUE(TickUntil([&] { return m_log.Has("receive a scrambled command"); }));
    EXPECT_TRUE(m_client->SendPacket(Command("a scrambled command")));
    std::string expected = scrambled;
    expected[0] = 0x53;
    EXPECT_EQ(Read(expected.size()), expected);
}

TEST_F(NetClientTest, DropsCommandsBeforeTheSeed) {
    Start(Frame(0x52, "early") + kNoSeed + Frame(0x52, "late"));
    EXPECT_TRUE(TickUntil([&] { return m_log.Has("receive late"); }));
    EXPECT_EQ(m_log.lines, (Lines{"connect 0", "receive late"}));
}

TEST_F(NetClientTest, AnswersPingsAndMeasuresTheRoundTrip) {
    StartReady();
    Send(System(2, 77));
    m_device.Tick();
    ASSERT_TRUE(TickUntil([&] { return m_client->GetSent().frames == 1; }));
    EXPECT_EQ(Read(11), System(3, 77));

    Pass(15000);
    EXPECT_EQ(m_client->GetSent().frames, 1);
    Pass(1);
    const uint32_t sentAt = QoTime::nowMSecond;
    std::string ping = System(2, sentAt);
    ping[2] = 2;
    EXPECT_EQ(Read(11), ping);
    Pass(120);
    Send(System(3, sentAt));
    EXPECT_TRUE(TickUntil([&] { return m_client->GetRoundTripTime() == 120; }));
}

TEST_F(NetClientTest, GivesUpASilentPeer) {
    StartReady();
    Pass(90000);
    EXPECT_TRUE(m_log.Has("connect 0"));
    Pass(1);
    EXPECT_TRUE(m_log.Has("disconnect 2"));
}

TEST_F(NetClientTest, ConnectLimitCoversTheWaitForTheSeed) {
    Start("");
    m_log.react = [](Qo_NetClient* connection, const std::string&) { connection->Close(0); };
    Tick();
    Tick();
    Pass(30000);
    EXPECT_TRUE(m_log.lines.empty());
    Pass(1);
    Tick();
    EXPECT_EQ(m_log.lines, Lines{"connect 2"});
}

TEST_F(NetClientTest, ConnectLimitCoversAPeerThatNeverAnswers) {
    // With its backlog full, the system ignores further attempts.
    ASSERT_EQ(listen(m_listener, 0), 0);
    Qo_NetClient* first = m_device.CreateClient();
    ASSERT_TRUE(first->Init(nullptr, 0, nullptr));
    ASSERT_TRUE(first->Connect("127.0.0.1", m_address.port));
    ASSERT_TRUE(m_client->Connect("127.0.0.1", m_address.port));
    Pass(30000);
    EXPECT_TRUE(m_log.lines.empty());
    Pass(1);
    Tick();
    EXPECT_EQ(m_log.lines, Lines{"connect 2"});
}

TEST_F(NetClientTest, ReportsARefusedConnectOnce) {
    QoCloseSocket(m_listener);
    m_log.react = [](Qo_NetClient* connection, const std::string&) { connection->Close(0); };
    if (m_client->Connect("127.0.0.1", m_address.port)) {
        EXPECT_TRUE(TickUntil([&] { return !m_log.lines.empty(); }));
        EXPECT_EQ(m_log.lines, Lines{"connect 99"});
    }
    Pass(10000);
    EXPECT_EQ(m_log.lines.size(), 1u);
    m_listener = QoListen("127.0.0.1", 0);
}

TEST_F(NetClientTest, HearsWhyItsPeerCloses) {
    StartReady();
    // The command meets a closed socket, so the peer's system answers with a reset.
    Send(Frame(0x52, "server full") + Frame(0x52, "bye") + Frame(0x52, "half").substr(0, 7));
    ClosePeer();
    m_client->SendPacket(Command("hello"));
    m_client->SendPacket(Command("hello?"));
    EXPECT_TRUE(TickUntil([&] { return m_log.Has("disconnect 1"); }));
    EXPECT_EQ(m_log.lines, (Lines{"connect 0", "receive server full", "receive bye", "disconnect 1"}));
    EXPECT_FALSE(m_client->SendPacket(Command("too late")));
}

TEST_F(NetClientTest, RejectsABrokenStream) {
    StartReady();
    Send(Frame(0x52, "good") + Frame(0x42, "bad flags"));
    EXPECT_TRUE(TickUntil([&] { return m_log.Has("disconnect 3"); }));
    EXPECT_EQ(m_log.lines, (Lines{"connect 0", "disconnect 3"}));
}

// Frames of every kind with any content, some with a damaged head, cut anywhere. The connection always ends, and
// reports it once.
TEST_F(NetClientTest, SurvivesAnyFrames) {
    std::mt19937 random(1);
    for (int round = 0; round < 200; ++round) {
        std::string stream = System(1, random() % 2 * random());
        for (int i = 0; i < 30; ++i) {
            std::string payload = {0, static_cast<char>(random() % 5)};
            payload.resize(1 + random() % 40, static_cast<char>(random()));
            std::string frame = Frame(static_cast<char>(0x50 | random() % 16), payload);
            if (random() % 40 == 0) frame[random() % QoNetPacket::kHeadSize] = static_cast<char>(random());
            stream += frame;
        }

        ClientLog log;
        m_client = m_device.CreateClient();
        ASSERT_TRUE(m_client->Init("localhost", 0, &log));
        Start("");
        for (size_t sent = 0; sent < stream.size();) {
            const std::string piece = stream.substr(sent, 1 + random() % 100);
            QoSend(m_peer, piece.data(), static_cast<int>(piece.size()));  // fails once the client has given up
            sent += piece.size();
            Tick();
        }
        ClosePeer();
        ASSERT_TRUE(TickUntil([&] { return log.Has("disconnect 1") || log.Has("disconnect 3"); })) << round;
        const size_t told = log.lines.size();
        Pass(10000);
        ASSERT_EQ(log.lines.size(), told) << round;
    }
}

TEST_F(NetClientTest, TakesThousandsOfFramesInOneRead) {
    StartReady();
    std::string bytes;
    for (int i = 0; i < 21000; ++i) bytes += Frame(0x52, "x");
    std::thread sender([&] { Send(bytes); });
    EXPECT_TRUE(TickUntil([&] { return m_log.lines.size() == 21001; }));
    sender.join();
    EXPECT_EQ(std::count(m_log.lines.begin(), m_log.lines.end(), "receive x"), 21000);
}

TEST_F(NetClientTest, FullSendBufferRefusesAndKeepsTheRest) {
    StartReady();
    const QoPacket large = Command(std::string(60000, 'x'));
    int sent = 0;
    while (m_client->SendPacket(large)) ++sent;
    ASSERT_GT(sent, 4);

    std::atomic<bool> finished{false};
    std::thread reader([&] {
        for (int i = 0; i < sent; ++i) {
            const std::string frame = Read(60005);
            ASSERT_EQ(frame.size(), 60005u);
            EXPECT_EQ(frame[2], static_cast<char>(i + 1));
        }
        EXPECT_GT(Read(9).substr(1, 2), Number(sent + 1).substr(2)) << "the refused command used its number up";
        finished = true;
    });
    EXPECT_TRUE(TickUntil([&] { return m_client->SendPacket(Command("more")); }));
    EXPECT_TRUE(TickUntil([&] { return finished.load(); }));
    reader.join();
}

TEST_F(NetClientTest, LingersWithoutItsOwner) {
    StartReady();
    m_client->Close(1000);
    m_client->Close(0);
    Tick();
    EXPECT_TRUE(m_log.Has("disconnect 0"));
    Send(Frame(0x52, "unheard") + System(2, 5));
    ASSERT_TRUE(TickUntil([&] { return m_client->GetSent().frames == 1; }));
    EXPECT_EQ(Read(11), System(3, 5));
    Pass(1000);
    EXPECT_EQ(Read(1), "") << "closed";
    EXPECT_EQ(m_log.lines, (Lines{"connect 0", "disconnect 0"}));
}

TEST_F(NetClientTest, OwnerMayGoInItsOwnCallback) {
    auto owner = std::make_unique<ClientLog>();
    owner->react = [&](Qo_NetClient*, const std::string& line) {
        if (line == "receive go") owner.reset();
    };
    m_client->Close(0);
    m_client = m_device.CreateClient();
    ASSERT_TRUE(m_client->Init(nullptr, 0, owner.get()));
    Start(kNoSeed + Frame(0x52, "go") + Frame(0x52, "on"));
    EXPECT_TRUE(TickUntil([&] { return !owner; }));
    ClosePeer();
    Tick();
}
