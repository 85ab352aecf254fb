#include "qo_lib/socket.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <netdb.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>

#include "qo_lib/log.h"
#include "qo_lib/socket_watch.h"
#include "qo_lib/time.h"

namespace qo_lib {
namespace {

constexpr int kBacklog = 128;
constexpr useconds_t kAcceptRetryUs = 30 * 1000;

template <class T>
bool SetOption(int socket, int level, int option, const T& value) {
    return setsockopt(socket, level, option, &value, sizeof(value)) == 0;
}

bool SetNonblocking(int socket, bool on) {
    const int flags = fcntl(socket, F_GETFL);
    return flags >= 0 && fcntl(socket, F_SETFL, on ? flags | O_NONBLOCK : flags & ~O_NONBLOCK) == 0;
}

short Poll(int socket, short events) {
    pollfd entry{socket, events, 0};
    return poll(&entry, 1, 0) > 0 ? entry.revents : 0;
}

sockaddr_in MakeAddress(uint32_t ipv4, uint16_t port) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = ipv4;
    address.sin_port = htons(port);
    return address;
}

bool Bind(int socket, uint32_t ipv4, uint16_t port) {
    const sockaddr_in address = MakeAddress(ipv4, port);
    return bind(socket, reinterpret_cast<const sockaddr*>(&address), sizeof(address)) == 0;
}

using NameCall = int (*)(int, sockaddr*, socklen_t*);

bool GetAddress(NameCall call, int socket, QoSocketAddress& result) {
    sockaddr_in address{};
    socklen_t length = sizeof(address);
    if (call(socket, reinterpret_cast<sockaddr*>(&address), &length) != 0 || address.sin_family != AF_INET) {
        return false;
    }
    char text[INET_ADDRSTRLEN] = "";
    inet_ntop(AF_INET, &address.sin_addr, text, sizeof(text));
    result = {text, ntohs(address.sin_port), address.sin_addr.s_addr};
    return true;
}

int CloseFailed(int socket) {
    if (socket >= 0) QoCloseSocket(socket);
    return -1;
}

// Turns the system's result of a transfer into that of QoReceive and QoSend.
int Moved(ssize_t count) {
    if (count >= 0) return static_cast<int>(count);
    return errno == EAGAIN || errno == EWOULDBLOCK || errno == EINTR ? 0 : -1;
}

}  // namespace

int QoCreateTCPFileDescriptor() {
    return ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, IPPROTO_TCP);
}

bool QoNonblocking(int socket) {
    return SetNonblocking(socket, true);
}

bool QoBlocking(int socket) {
    return SetNonblocking(socket, false);
}

bool QoDisableBuffering(int socket) {
    return SetOption(socket, IPPROTO_TCP, TCP_NODELAY, 1);
}

bool QoEnableBuffering(int socket) {
    return SetOption(socket, IPPROTO_TCP, TCP_NODELAY, 0);
}

bool QoSetSendBufferSize(int socket, int bytes) {
    return SetOption(socket, SOL_SOCKET, SO_SNDBUF, bytes);
}

bool QoSetRecvBufferSize(int socket, int bytes) {
    return SetOption(socket, SOL_SOCKET, SO_RCVBUF, bytes);
}

bool QoReuseAddr(int socket) {
    return SetOption(socket, SOL_SOCKET, SO_REUSEADDR, 1);
}

bool QoSetTimeout(int socket, int seconds) {
    const timeval timeout{seconds, 0};
    return SetOption(socket, SOL_SOCKET, SO_SNDTIMEO, timeout) && SetOption(socket, SOL_SOCKET, SO_RCVTIMEO, timeout);
}

bool QoCloseSocket(int socket) {
    shutdown(socket, SHUT_RDWR);
    return close(socket) == 0;
}

bool QoGetLocalAddress(int socket, QoSocketAddress& address) {
    return GetAddress(&getsockname, socket, address);
}

bool QoGetRemoteAddress(int socket, QoSocketAddress& address) {
    return GetAddress(&getpeername, socket, address);
}

bool QoResolve(const char* host, uint32_t& ipv4) {
    if (!host) return false;
    in_addr numeric{};
    if (inet_pton(AF_INET, host, &numeric) == 1) {
        ipv4 = numeric.s_addr;
        return true;
    }
    addrinfo wanted{};
    wanted.ai_family = AF_INET;
    wanted.ai_socktype = SOCK_STREAM;
    addrinfo* found = nullptr;
    if (getaddrinfo(host, nullptr, &wanted, &found) != 0 || !found) return false;
    ipv4 = reinterpret_cast<const sockaddr_in*>(found->ai_addr)->sin_addr.s_addr;
    freeaddrinfo(found);
    return true;
}

int QoBindClient(const char* localAddress, uint16_t localPort) {
    uint32_t ipv4 = INADDR_ANY;
    const bool any = !localAddress || std::strcmp(localAddress, "localhost") == 0;
    const int socket = QoCreateTCPFileDescriptor();
    if (socket >= 0 && (any || QoResolve(localAddress, ipv4)) && Bind(socket, ipv4, localPort)) return socket;
    qoLog().Error("bind socket error");
    return CloseFailed(socket);
}

bool QoStartConnect(int socket, uint32_t ipv4, uint16_t port) {
    const sockaddr_in address = MakeAddress(ipv4, port);
    if (QoNonblocking(socket) && connect(socket, reinterpret_cast<const sockaddr*>(&address), sizeof(address)) == 0) {
        return true;
    }
    if (errno == EINPROGRESS) return true;
    qoLog().Error("socket connect error = %d", errno);
    return false;
}

QoConnectResult QoPollConnect(int socket, uint32_t startedAtMs) {
    const short events = Poll(socket, POLLOUT | POLLPRI);
    if (events & POLLPRI || QoTime::Elapsed(startedAtMs, QoTime::nowMSecond) > kConnectLimitMs) {
        qoLog().Error("connecting timeout");
        return kConnectTimeout;
    }
    if (!events) return kConnectPending;
    int error = 0;
    socklen_t length = sizeof(error);
    const bool read = getsockopt(socket, SOL_SOCKET, SO_ERROR, &error, &length) == 0;
    return read && error == 0 ? kConnectReady : kConnectError;
}

int QoListen(const char* address, uint16_t port) {
    uint32_t ipv4 = INADDR_ANY;
    const int socket = QoCreateTCPFileDescriptor();
    if (socket < 0 || (address && !QoResolve(address, ipv4)) || !QoReuseAddr(socket) || !Bind(socket, ipv4, port)) {
        qoLog().Error("Bind unsuccessful on port %u. ", port);
        return CloseFailed(socket);
    }
    if (listen(socket, kBacklog) != 0) {
        qoLog().Error("Unable to listen on port %u. ", port);
        return CloseFailed(socket);
    }
    return socket;
}

bool QoIsWritable(int socket) {
    return Poll(socket, POLLOUT) != 0;
}

int QoReceive(int socket, char* bytes, int length) {
    if (length <= 0) return 0;
    const ssize_t count = recv(socket, bytes, static_cast<size_t>(length), MSG_DONTWAIT);
    return count == 0 ? -1 : Moved(count);
}

int QoSend(int socket, const char* bytes, int length) {
    if (length <= 0) return 0;
    return Moved(send(socket, bytes, static_cast<size_t>(length), MSG_DONTWAIT | MSG_NOSIGNAL));
}

bool QoAcceptThread::Start(int listener, QoSocketWatch& watch, std::function<void(int)> accepted) {
    m_listener = listener;
    m_watch = &watch;
    m_accepted = std::move(accepted);
    m_listening = true;
    if (m_thread.Create(this, &QoAcceptThread::Run)) return true;
    m_listening = false;
    return false;
}

void QoAcceptThread::Stop() {
    if (!m_listening.exchange(false)) return;
    shutdown(m_listener, SHUT_RDWR);
    while (!m_thread.Destroy()) {
    }
}

void QoAcceptThread::Run() {
    while (m_listening) {
        const int socket = accept4(m_listener, nullptr, nullptr, SOCK_CLOEXEC);
        if (socket >= 0 && m_listening) {
            m_watch->Add(socket);
            m_accepted(socket);
            m_watch->Wake();
        } else if (socket >= 0) {
            QoCloseSocket(socket);
        } else if (m_listening) {
            usleep(kAcceptRetryUs);  // out of descriptors or memory: others must close first
        }
    }
}

}  // namespace qo_lib
