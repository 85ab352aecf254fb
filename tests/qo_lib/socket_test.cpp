#include "qo_lib/socket.h"

#include <gtest/gtest.h>
#include <sys/socket.h>

#include <chrono>
#include <thread>

#include "qo_lib/socket_watch.h"
#include "qo_lib/time.h"

using namespace qo_lib;

namespace {

constexpr uint32_t kLocalhost = 0x0100007F;  // network order on this machine

uint16_t PortOf(int socket) {
    QoSocketAddress address;
    EXPECT_TRUE(QoGetLocalAddress(socket, address));
    return address.port;
}

QoConnectResult ConnectTo(uint16_t port, int& socket) {
    socket = QoBindClient("localhost", 0);
    if (!QoStartConnect(socket, kLocalhost, port)) return kConnectRefused;
    const uint32_t start = QoTime::Milliseconds();
    QoConnectResult result;
    while ((result = QoPollConnect(socket, start)) == kConnectPending) QoTime::Milliseconds();
    return result;
}

}  // namespace

TEST(Socket, ConnectsToAListenerAndToNobody) {
    const int listener = QoListen("127.0.0.1", 0);
    const uint16_t port = PortOf(listener);
    int socket = -1;
    EXPECT_EQ(ConnectTo(port, socket), kConnectReady);
    QoCloseSocket(socket);

    EXPECT_EQ(QoListen("127.0.0.1", port), -1) << "the port is taken";
    QoCloseSocket(listener);
    EXPECT_EQ(ConnectTo(port, socket), kConnectError);
    QoCloseSocket(socket);
}

TEST(Socket, AWatchTellsOfEachPieceOfNewsOnce) {
    int ends[2];
    ASSERT_EQ(socketpair(AF_UNIX, SOCK_STREAM, 0, ends), 0);
    QoSocketWatch watch;
    const auto expectNewsOnce = [&watch](const char* what) {
        EXPECT_TRUE(watch.Wait(0)) << what;
        EXPECT_FALSE(watch.Wait(0)) << what;
    };
    watch.Add(ends[0]);
    expectNewsOnce("room to write");
    for (int round = 0; round < 2; ++round) {
        QoSend(ends[1], "x", 1);
        expectNewsOnce("bytes, which stay unread");
        watch.Wake();
        expectNewsOnce("a wake");
    }
    QoCloseSocket(ends[1]);
    expectNewsOnce("the end");
    QoCloseSocket(ends[0]);
}

TEST(Socket, AcceptThreadHandsSocketsOverAndEndsAtOnce) {
    const int listener = QoListen(nullptr, 0);
    std::atomic<int> accepted{-1};
    QoSocketWatch watch;
    QoAcceptThread thread;
    ASSERT_TRUE(thread.Start(listener, watch, [&](int socket) { accepted = socket; }));
    int client = -1;
    EXPECT_EQ(ConnectTo(PortOf(listener), client), kConnectReady);
    while (accepted < 0) std::this_thread::yield();
    EXPECT_TRUE(watch.Wait(0));

    const auto start = std::chrono::steady_clock::now();
    thread.Stop();
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(5));
    QoCloseSocket(listener);

    // Nothing to read isn't an end. Writing to a peer that is gone is one, without a signal.
    char byte = 'x';
    EXPECT_EQ(QoReceive(client, &byte, 1), 0);
    QoCloseSocket(accepted);
    while (QoReceive(client, &byte, 1) == 0) std::this_thread::yield();
    while (QoSend(client, &byte, 1) > 0) std::this_thread::yield();
    EXPECT_EQ(QoSend(client, &byte, 1), -1);
    QoCloseSocket(client);
}

TEST(Socket, ResolvesNamesAndNumbers) {
    uint32_t ipv4 = 0;
    EXPECT_TRUE(QoResolve("127.0.0.1", ipv4));
    EXPECT_EQ(ipv4, kLocalhost);
    EXPECT_TRUE(QoResolve("localhost", ipv4));
    EXPECT_EQ(ipv4, kLocalhost);
    EXPECT_FALSE(QoResolve("no such host", ipv4));
    EXPECT_FALSE(QoResolve(nullptr, ipv4));
}
