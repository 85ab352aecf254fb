#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <string>

#include "qo_lib/thread.h"

namespace qo_lib {

class QoSocketWatch;

// TCP over IPv4, used by both the framed and the plain connections.
//
// A socket is its descriptor, -1 for none. Its holder closes it with QoCloseSocket. Only QoResolve may
// block (it asks the name server about a name, but not about a numeric address), and no write raises a signal.

// The state of a connection.
enum TNetState {
    kNetIdle = 0,
    kNetClosing = 1,
    kNetConnecting = 2,
    kNetSeeding = 3,  // connected, waiting for the scrambling seed
    kNetReady = 4,
};

// How an attempt to connect ended, passed to OnConnect.
enum QoConnectResult {
    kConnectPending = -1,
    kConnectReady = 0,
    kConnectRefused = 1,
    kConnectTimeout = 2,
    kConnectError = 99,
};

// Why a connection ended, passed to OnDisconnect.
enum QoDisconnectReason {
    kClosedByOwner = 0,
    kClosedByPeer = 1,  // or because of a socket error
    kClosedSilent = 2,
    kClosedBadData = 3,
    kClosedConnectError = 99,
};

constexpr uint32_t kConnectLimitMs = 30000;
constexpr uint32_t kSilenceLimitMs = 90000;
constexpr uint32_t kDeleteDelayMs = 10000;  // callbacks that are still running may use a closed connection

// Options of one socket. True when the system accepted them.
int QoCreateTCPFileDescriptor();
bool QoNonblocking(int socket);
bool QoBlocking(int socket);
bool QoDisableBuffering(int socket);  // small writes are sent at once
bool QoEnableBuffering(int socket);
bool QoSetSendBufferSize(int socket, int bytes);
bool QoSetRecvBufferSize(int socket, int bytes);
bool QoReuseAddr(int socket);
bool QoSetTimeout(int socket, int seconds);
bool QoCloseSocket(int socket);

// One end of a connection.
struct QoSocketAddress {
    std::string text;   // dotted
    uint16_t port = 0;  // host order
    uint32_t ipv4 = 0;  // network order
};
bool QoGetLocalAddress(int socket, QoSocketAddress& address);
bool QoGetRemoteAddress(int socket, QoSocketAddress& address);

bool QoResolve(const char* host, uint32_t& ipv4);  // in network order

// For outgoing connections: a socket bound to the local address, where null and "localhost" mean any. -1, with a log
// line, on failure. QoStartConnect makes it non-blocking. Then call QoPollConnect in each tick for its progress. Take
// the start time from QoTime::Milliseconds(), because the tick's clock is out of date when resolving took long.
int QoBindClient(const char* localAddress, uint16_t localPort);
bool QoStartConnect(int socket, uint32_t ipv4, uint16_t port);
QoConnectResult QoPollConnect(int socket, uint32_t startedAtMs);

// For incoming connections: a listening socket, where null and "0.0.0.0" mean any address and port 0 any free port. -1,
// with a log line, on failure.
int QoListen(const char* address, uint16_t port);

// Checks without waiting. A lost connection counts as writable: the next call on it reports the loss.
bool QoIsWritable(int socket);

// Transfers as much as possible without waiting, whatever the socket's mode is. Returns the number of bytes, 0 when
// nothing can be transferred now, -1 when the connection is lost or the peer has closed it.
int QoReceive(int socket, char* bytes, int length);
int QoSend(int socket, const char* bytes, int length);

// Accepts connections on a separate thread until Stop.
//
// It runs once and borrows the listening socket, which its holder closes after Stop. The function runs on the
// accepting thread and owns the descriptor that it gets. Stop wakes the thread and waits
// for it, so don't call it while holding a lock that the function needs.
class QoAcceptThread {
public:
    ~QoAcceptThread() { Stop(); }

    // Each socket is added to the watch, which wakes when the function has taken it. The watch must outlive Stop.
    bool Start(int listener, QoSocketWatch& watch, std::function<void(int socket)> accepted);
    void Stop();

private:
    void Run();

    int m_listener = -1;
    QoSocketWatch* m_watch = nullptr;
    std::function<void(int)> m_accepted;
    std::atomic<bool> m_listening{false};
    QoThread m_thread;
};

}  // namespace qo_lib
