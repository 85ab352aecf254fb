#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <string>

#include "qo_lib/thread.h"

namespace qo_lib {

class QoSocketWatch;

// TCP over IPv4, as the framed and the plain connections both use it.
//
// A socket is its descriptor, -1 for none; its holder closes it with QoCloseSocket. Only QoResolve may
// block (a name goes to the name server, a numeric address does not), and no write raises a signal.

// What a connection is doing.
enum TNetState {
    kNetIdle = 0,
    kNetClosing = 1,
    kNetConnecting = 2,
    kNetSeeding = 3,  // connected, waiting for the scrambling seed
    kNetReady = 4,
};

// How an attempt to connect ended, told with OnConnect.
enum QoConnectResult {
    kConnectPending = -1,
    kConnectReady = 0,
    kConnectRefused = 1,
    kConnectTimeout = 2,
    kConnectError = 99,
};

// Why a connection ended, told with OnDisconnect.
enum QoDisconnectReason {
    kClosedByOwner = 0,
    kClosedByPeer = 1,  // or by an error of the socket
    kClosedSilent = 2,
    kClosedBadData = 3,
    kClosedConnectError = 99,
};

constexpr uint32_t kConnectLimitMs = 30000;
constexpr uint32_t kSilenceLimitMs = 90000;
constexpr uint32_t kDeleteDelayMs = 10000;  // callbacks under way may still see a closed connection

// Options of one socket: true when the system accepted them.
int QoCreateTCPFileDescriptor();
bool QoNonblocking(int socket);
bool QoBlocking(int socket);
bool QoDisableBuffering(int socket);  // small writes leave at once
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

// Outgoing: a socket bound to the local address, where null and "localhost" mean any; -1 after a
// logged failure. QoStartConnect makes it non-blocking; then QoPollConnect tells in each tick how far it
// is. Take the start from QoTime::Milliseconds(): the tick's clock is old when resolving took long.
int QoBindClient(const char* localAddress, uint16_t localPort);
bool QoStartConnect(int socket, uint32_t ipv4, uint16_t port);
QoConnectResult QoPollConnect(int socket, uint32_t startedAtMs);

// Incoming: a listening socket, where null and "0.0.0.0" mean any address and port 0 any free port; -1
// after a logged failure.
int QoListen(const char* address, uint16_t port);

// Asks without waiting. A lost connection is writable: the next call on it tells.
bool QoIsWritable(int socket);

// Moves what can be moved without waiting, whatever the socket's mode. Returns the number of bytes, 0
// when there is nothing to move now, -1 when the connection is lost or the peer has closed it.
int QoReceive(int socket, char* bytes, int length);
int QoSend(int socket, const char* bytes, int length);

// Accepts connections on a thread of its own, until Stop.
//
// It runs once and borrows the listening socket, which its holder closes after Stop. The function runs on the
// accepting thread and becomes the holder of the descriptor it is given. Stop wakes the thread and waits
// for it: call it without holding a lock that the function takes.
class QoAcceptThread {
public:
    ~QoAcceptThread() { Stop(); }

    // The watch gets each socket, and is woken when the function has taken it. It must last until Stop.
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
