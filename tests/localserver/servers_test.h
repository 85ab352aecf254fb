/*
 * Runs the local servers on a temporary folder and a test clock, and gives tests hand-made clients
 * for them. Until ticks the servers and the client network until a condition holds; the waiting
 * methods of Peer rest on it, while the network callbacks fill the peer's queue. LogIn, Knock and
 * Enter build on each other, from password to ticket, from ticket to game server, and on into the
 * game. A Peer refers to its test and must not outlive it.
 */
#pragma once

#include <gtest/gtest.h>

#include <chrono>
#include <deque>
#include <functional>
#include <thread>

#include "common/protocol/game_server.h"
#include "common/world/game_system.h"
#include "localserver/local_servers.h"
#include "qo_lib/digest.h"
#include "qo_lib/net.h"
#include "tests/common/packet_bytes.h"
#include "tests/common/test_clock.h"
#include "tests/qo_lib/temporary_folder.h"

// Running servers with the account "annika" and its role "Annika" on server 1, and peers that say what they like.
class ServersTest : public testing::Test {
protected:
    using Fault = localserver::Fault;
    using Step = localserver::Step;
    // Every account that LogIn uses needs this password, since it takes none as an argument.
    static constexpr char kPassword[] = "moonbeam7";

    // The connection keeps a pointer to the peer for its callbacks, so a peer has to stay where it
    // was made; hence the unique_ptr in Visit. A null m_connection means that the connection has
    // ended, after which sending does nothing.
    class Peer : qo_lib::Qo_NetClientNotify {
    public:
        Peer(ServersTest& test, uint16_t port) : m_test(test), m_connection(test.m_net.CreateClient()) {
            EXPECT_TRUE(m_connection->Init("localhost", 0, this) && m_connection->Connect(localserver::kHost, port));
            // Returns for a refused connection too. The peer then acts like one whose connection
            // has ended.
            test.Until([this] { return m_ready || !m_connection; });
        }
        ~Peer() override {
            if (m_connection) m_connection->Close(0);
        }

        void SayBytes(const std::string& bytes) {
            if (m_connection) m_connection->SendPacket({bytes.data(), static_cast<int>(bytes.size())});
        }
        // Leaves out the framing that SendPacket adds, so that a test can write the frames itself.
        void SayUnframed(const std::string& bytes) {
            if (m_connection) m_connection->SendUnframed(bytes.data(), static_cast<int>(bytes.size()));
        }
        template <class Message, class... Fields>
        void Say(const Message& message, const Fields&... fields) {
            SayBytes(Bytes(message, fields...));
        }

        std::string Next() {  // empty when the connection ends first
            // Packets that came before the end are still handed out after it, one per call.
            m_test.Until([this] { return !m_packets.empty() || !m_connection; });
            if (m_packets.empty()) return {};
            const std::string bytes = m_packets.front();
            m_packets.pop_front();
            return bytes;
        }
        // The payload of the next packet, which must be that message.
        template <class Record = uint8_t, class Message>
        Record Hear(const Message& message) {
            const std::string head = Bytes(message);
            std::string bytes = Next();
            EXPECT_EQ(bytes.substr(0, head.size()), head);
            qo_lib::QoPacket in;
            in.BeginRead(bytes.data() + head.size(), std::max(0, static_cast<int>(bytes.size() - head.size())));
            Record record{};
            // Bytes beyond the record are not checked. So the default of one byte is enough where
            // only the arrival of a message matters, as with a close reason that holds a text.
            EXPECT_FALSE((in << record).IsError());
            return record;
        }
        // Takes the next packet if one comes, so after a false result that packet is gone. The
        // look at m_connection tells a real end from an empty packet or a wait that was given up.
        bool Ends() { return Next().empty() && !m_connection; }  // without another word
        bool HasNews() const { return !m_packets.empty(); }

    private:
        void OnConnect(qo_lib::Qo_NetClient*, int code) override {
            m_ready = code == 0;
            if (!m_ready) m_connection = nullptr;
        }
        void OnDisconnect(qo_lib::Qo_NetClient*, int) override { m_connection = nullptr; }
        void OnReceive(qo_lib::Qo_NetClient*, qo_lib::QoPacket& in) override {
            // Copies the bytes, so the queue doesn't depend on the packet after the callback.
            m_packets.emplace_back(in.GetData(), in.GetDataSize());
        }

        ServersTest& m_test;
        qo_lib::Qo_NetClient* m_connection;
        bool m_ready = false;
        std::deque<std::string> m_packets;
    };

    struct Visit {
        std::unique_ptr<Peer> peer;
        SReconnect secret;
    };

    void SetUp() override {
        ASSERT_TRUE(Start());
        ASSERT_TRUE(servers.AddAccount("annika", kPassword) && servers.AddRole("annika", 1, "Annika"));
    }
    ~ServersTest() override { m_net.Exit(); }

    // Also restarts running servers. The folder stays the same, so accounts and roles are found
    // again, while existing connections are lost and the ports are read anew.
    bool Start() {
        servers.Stop();
        if (!servers.Start({TOLVARNE_ASSETS, folder.Path(), {}, TestClock::Milliseconds, TestClock::Seconds, 10})) {
            return false;
        }
        ports = servers.GetPorts();
        return true;
    }

    void Tick() {
        servers.Tick();
        m_net.Tick();
    }
    // Limited by ticks and not by time, of which a busy machine may give a test too little. After a failure nothing
    // waits any more.
    void Until(const std::function<bool()>& done) {
        constexpr int kMostTicks = 100'000;  // some 15 seconds
        for (int ticks = 0; !done() && !HasFatalFailure(); ++ticks) {
            // This leaves only Until and not the test that called it, so the loop condition also
            // asks for earlier failures.
            ASSERT_LT(ticks, kMostTicks);
            Tick();
            std::this_thread::sleep_for(std::chrono::microseconds(100));
        }
    }

    static std::string Digest(const std::string& password) { return qo_lib::MD5Hash(password).GetMD5_32(); }

    SRedirect LogIn(const std::string& account = "annika", int16_t serverId = 1) {
        // The login connection closes on return; the ticket in the redirect is used on another
        // one.
        Peer peer(*this, ports.login);
        peer.Say(c2l::kAccountLogin, SAccountLogin{account, Digest(kPassword), {serverId, 1}});
        EXPECT_EQ(peer.Hear(l2c::kLoginRet), ELR_OK);
        return peer.Hear<SRedirect>(l2c::kRedirect);
    }
    Visit Knock(const std::string& account = "annika", int16_t serverId = 1) {
        const SRedirect redirect = LogIn(account, serverId);
        // The token 77 is the client's own choice. Sent along with the ticket, it forms with the
        // login id the secret for a later reconnect.
        Visit visit{std::make_unique<Peer>(*this, redirect.server.port), {redirect.ticket.loginId, 77}};
        visit.peer->Say(c2s::kLogin, SGameLogin{redirect.ticket, visit.secret.token});
        visit.peer->Hear(s2c::kLoginRet);
        return visit;
    }
    // Needs a role on that server, since both messages must come next and in this order. Knock
    // stops earlier and works without one.
    Visit Enter(const std::string& account = "annika", int16_t serverId = 1) {
        Visit visit = Knock(account, serverId);
        visit.peer->Hear(s2c::kKusoTime);
        visit.peer->Hear(s2c::kEnterGame);
        return visit;
    }

    TestClock clock;
    // Declared before clientIni, whose initializer writes into it, and before the servers, which
    // are therefore destroyed while the folder still exists.
    TemporaryFolder folder;
    // The client's systems as the servers see them: "sync" has the index 2.
    const std::string clientIni = folder.Write("client_game.ini", WithOwnSystems());
    localserver::LocalServers servers;
    localserver::Ports ports;

private:
    static std::string WithOwnSystems() {
        std::ostringstream text;
        text << std::ifstream(TOLVARNE_ASSETS "/client_game.ini").rdbuf();
        std::string ini = text.str();
        const std::string title = "[game_system]";
        // Renaming the original sections keeps their entries out of the way. The new section goes
        // last, so a test can add another system by appending a line to the file.
        for (size_t at = 0; (at = ini.find(title)) != std::string::npos;) ini.replace(at, title.size(), "[unused]");
        return ini + "\n" + title + "\nCFirst = first\nCSecond = sync\n";
    }

    qo_lib::Qo_NetDevice m_net;
};
