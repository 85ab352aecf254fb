#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "qo_lib/fast_queue.h"
#include "qo_lib/frame_key.h"
#include "qo_lib/socket.h"

namespace qo_lib {

class QoFramePool;
class QoNetPacket;
class QoPacket;
class Qo_NetClient;

// A socket that the network device owns and ticks: a connection or a server.
class Qo_NetSocket {
public:
    Qo_NetSocket() = default;
    Qo_NetSocket(const Qo_NetSocket&) = delete;
    Qo_NetSocket& operator=(const Qo_NetSocket&) = delete;
    virtual ~Qo_NetSocket();
    virtual void _Close();
    virtual void Tick() {}

    // Two values, 0 and 1, for the owner's own use.
    void SetParam(int index, uint32_t value) { m_params[index & 1] = value; }
    uint32_t GetParam(int index) const { return m_params[index & 1]; }

    // Each result may be null. The address is in network order. The remote address stays known after the connection has
    // ended.
    bool GetLocalAddr(std::string* text, int* port, uint32_t* ipv4 = nullptr) const;
    bool GetRemoteAddr(std::string* text, int* port, uint32_t* ipv4 = nullptr) const;

protected:
    int m_socket = -1;
    bool m_closed = false;
    QoSocketAddress m_peer;  // filled when the connection is ready

private:
    uint32_t m_params[2] = {};
};

// The owner of connections. Each callback may create, use and close connections and may destroy the owner: connections
// only call it while it exists.
class Qo_NetClientNotify {
public:
    Qo_NetClientNotify() = default;
    Qo_NetClientNotify(const Qo_NetClientNotify&) = delete;
    Qo_NetClientNotify& operator=(const Qo_NetClientNotify&) = delete;
    virtual ~Qo_NetClientNotify() = default;

    // Code 0 means ready. With any other code (QoConnectResult) the connection is gone, so forget it.
    virtual void OnConnect(Qo_NetClient* connection, int code) = 0;
    virtual void OnDisconnect(Qo_NetClient* connection, int reason) = 0;  // a QoDisconnectReason
    virtual void OnReceive(Qo_NetClient* connection, QoPacket& command) = 0;

private:
    friend class Qo_NetClient;
    // Connections hold this weakly, so they notice when the owner is gone.
    const std::shared_ptr<Qo_NetClientNotify> m_self{this, [](Qo_NetClientNotify*) {}};
};

// The data that went in one direction over a connection.
struct QoNetTraffic {
    void Count(int count);

    int frames = 0;
    int64_t bytes = 0;
    int bytesThisSecond = 0;
    int bytesLastSecond = 0;
    uint32_t second = 0;
};

// One connection that carries commands in frames (frame.h), scrambled when its server sends a seed.
//
// The device creates it, ticks it and deletes it ten seconds after its socket has been closed. The owner
// must not use it after Close, OnDisconnect or a failed OnConnect. It never waits, except that Connect
// looks up a host name. It answers pings, sends its own every 15 seconds, and gives up a peer that has
// been silent for 90. Everything happens on the thread of the main loop.
class Qo_NetClient final : public Qo_NetSocket {
public:
    explicit Qo_NetClient(QoFramePool& frames, int acceptedSocket = -1);
    ~Qo_NetClient() override;

    // The local address may be null or "localhost" for any, and the port 0.
    bool Init(const char* localAddress, int localPort, Qo_NetClientNotify* notify);
    bool Connect(const char* host, int port);

    // Refused when the connection isn't ready, when a command has 0 or more than 65535 bytes, and while the send buffer
    // is full. Without "flush" the command is sent at the end of the tick or with the next one.
    bool SendPacket(const QoPacket& command, bool flush = true, bool system = false);
    bool SendUnframed(const char* bytes, int length);  // for tests with a peer that breaks the rules

    void Close(uint32_t lingerMs);  // only the first call counts; the socket stays open for that long
    void KeepAlive(uint32_t value);
    void SetSeed(uint32_t seed);  // 0 ends the scrambling
    bool SetSendBufferSize(int bytes) { return QoSetSendBufferSize(m_socket, bytes); }
    bool SetRecvBufferSize(int bytes) { return QoSetRecvBufferSize(m_socket, bytes); }

    int GetRoundTripTime() const { return m_roundTripMs; }
    const QoNetTraffic& GetSent() const { return m_sent; }
    const QoNetTraffic& GetReceived() const { return m_received; }

private:
    // For the holder of the connection: the device or the accepting server.
    friend class Qo_NetClientSet;
    friend class Qo_NetServer;
    void Welcome(Qo_NetClientNotify* notify, uint32_t seed);  // makes an accepted connection ready
    void Tick() override;
    void _Close() override;
    void EndClosed();  // after Close: tells the owner, and closes the socket after the delay
    void EndNow();     // the same without waiting
    bool IsDeletable() const;

    void SetOptions();
    void PollConnect();
    void Poll();
    void ReadInPak();
    bool HandleNextFrame();
    void HandleSystemFrame(QoPacket& command);
    void SendSystemFrame(short type, uint32_t value);
    bool AppendFrame(QoNetPacket& frame, bool system);
    bool Flush();
    void FailConnect(QoConnectResult code);
    void End(QoDisconnectReason reason);
    Qo_NetClientNotify* Notify() const { return m_notify.lock().get(); }

    QoFramePool& m_frames;
    std::weak_ptr<Qo_NetClientNotify> m_notify;
    const bool m_accepted;

    TNetState m_state = kNetIdle;
    QoDisconnectReason m_reason = kClosedByOwner;
    bool m_peerGone = false;  // data that it sent before is still delivered
    bool m_closing = false;
    uint32_t m_deadline = 0;  // when to close the socket after Close, and later when to delete this object

    uint32_t m_connectStart = 0;
    uint32_t m_lastReceive = 0;
    uint32_t m_lastPing = 0;
    int m_roundTripMs = 0;
    QoNetTraffic m_sent;
    QoNetTraffic m_received;

    std::unique_ptr<char[]> m_receiveBuffer;
    int m_unread = 0;
    QoFastQueue<QoNetPacket*> m_queue;

    std::unique_ptr<char[]> m_sendBuffer;
    int m_sendFill = 0;
    uint16_t m_sequence = 0;
    QoFrameKey m_key{};
    int m_keyLength = 0;  // 0 means that nothing is scrambled
};

}  // namespace qo_lib
