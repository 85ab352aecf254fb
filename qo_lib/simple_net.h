#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "qo_lib/base.h"
#include "qo_lib/socket.h"
#include "qo_lib/socket_watch.h"
#include "qo_lib/thread.h"

namespace qo_lib {

class QoListenSocket;

// One plain byte stream, without frames. Subclasses give the bytes a meaning.
//
// After a successful Init it is passed to the engine (Qo_NetSimple::Add), which ticks it on the main
// thread and deletes it 10 seconds after it was closed: a borrowed pointer is valid for that long. Callbacks
// may push data, close any socket, including their own, and add new ones.
class QoSimpleSocket {
public:
    static constexpr int kBufferSize = 16384;

    QoSimpleSocket(const QoSimpleSocket&) = delete;
    QoSimpleSocket& operator=(const QoSimpleSocket&) = delete;
    virtual ~QoSimpleSocket();

    virtual void OnConnect(int /*code*/) {}       // a QoConnectResult
    virtual void OnDisconnect(int /*reason*/) {}  // a QoDisconnectReason; once, after an OnConnect(0)

    // Gets all unread bytes and returns how many of them have been processed. After 0 they are offered again in the
    // next tick, together with new ones. A negative result means bad data and ends the connection.
    virtual int OnRecv(const char* bytes, int length) = 0;
    virtual void Tick();
    virtual bool PushData(const char* bytes, int length);  // all of them, or none when the buffer would overflow

    bool Init(int accepted, std::shared_ptr<const QoListenSocket> listening);  // takes ownership of the descriptor
    bool Init(const char* localAddress, uint16_t localPort);
    bool Connect(const char* host, uint16_t port);
    void Close(uint32_t lingerMs = 0);  // only the first call counts; the connection works until the delay is over

    const QoSocketAddress& GetRemoteAddress() const { return m_remote; }

protected:
    explicit QoSimpleSocket(int receiveBufferSize = kBufferSize, int sendBufferSize = kBufferSize);

    const std::shared_ptr<const QoListenSocket>& GetListening() const { return m_listening; }
    int GetUnsentSize() const { return static_cast<int>(m_outgoing.size() - m_sent); }
    uint32_t GetReadyTime() const { return m_readyAt; }
    void MarkAlive();                       // as if bytes had arrived
    void PostponeClose(uint32_t lingerMs);  // for a socket that is closing: the new delay from now on

private:
    friend class Qo_NetSimple;

    void SetOptions();
    void SetState(TNetState state);
    void Fail(int reason);
    void TickConnecting();
    void TickReady();
    bool Send();
    void DropOutgoing();
    int Receive();
    bool OfferUnread();
    void ReportLoss();
    bool IsDue() const;
    void CloseWhenDue();

    int m_socket = -1;
    TNetState m_state = kNetIdle;
    TNetState m_previousState = kNetIdle;
    int m_reason = kClosedByOwner;
    std::shared_ptr<const QoListenSocket> m_listening;  // null for an outgoing connection
    QoSocketAddress m_remote;

    uint32_t m_connectStart = 0;
    uint32_t m_readyAt = 0;
    uint32_t m_lastReceive = 0;
    bool m_closing = false;
    uint32_t m_deadline = 0;  // for a closing socket: when to close it, then when to delete it

    std::vector<char> m_incoming;
    int m_readOffset = 0;
    int m_unread = 0;
    std::string m_outgoing;
    size_t m_sent = 0;  // bytes at its front
    int m_sendBufferSize;
};

// A listening port. Its thread only accepts; the engine takes over the connections in its tick.
class QoListenSocket {
public:
    // Creates the object for one accepted connection, on the main thread.
    using Factory = std::function<std::unique_ptr<QoSimpleSocket>()>;

    explicit QoListenSocket(Factory factory) : m_factory(std::move(factory)) {}
    ~QoListenSocket() { Close(); }

    bool Listen(const char* address, uint16_t port, QoSocketWatch& watch);
    bool IsListening() const { return m_socket >= 0; }
    uint16_t GetPort() const;
    void Close();  // accepted connections continue

private:
    friend class Qo_NetSimple;

    std::vector<int> TakeAccepted();

    int m_socket = -1;
    Factory m_factory;
    QoMutex m_mutex;  // guards m_accepted
    std::vector<int> m_accepted;
    QoAcceptThread m_thread;
};

// The engine "netsimple": owns and ticks all plain sockets.
class Qo_NetSimple : public QoEngine {
public:
    bool Init(const QoIni&) override { return true; }
    void Exit() override;
    void Tick() override;
    const char* GetEngineName() const override { return "netsimple"; }

    // Null, with a log line, on failure. Port 0 takes any free port.
    std::shared_ptr<QoListenSocket> Listen(const char* address, uint16_t port, QoListenSocket::Factory factory);
    void Add(std::unique_ptr<QoSimpleSocket> socket);
    QoSocketWatch& GetWatch() { return m_watch; }  // includes the connections that it accepts

private:
    void AddAccepted();
    void DeleteClosed();

    QoSocketWatch m_watch;
    std::vector<std::shared_ptr<QoListenSocket>> m_listening;
    std::vector<std::unique_ptr<QoSimpleSocket>> m_sockets;
};

}  // namespace qo_lib
