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

    // Two values for the owner's own use, 0 and 1.
    void SetParam(int index, uint32_t value) { m_params[index & 1] = value; }
    uint32_t GetParam(int index) const { return m_params[index & 1]; }

    // Each result may be null. The address is in network order; the remote one stays known after the end.
    bool GetLocalAddr(std::string* text, int* port, uint32_t* ipv4 = nullptr) const;
    bool GetRemoteAddr(std::string* text, int* port, uint32_t* ipv4 = nullptr) const;

protected:
    int m_socket = -1;
    bool m_closed = false;
    QoSocketAddress m_peer;  // filled when the connection is ready

private:
    uint32_t m_params[2] = {};
};

// The owner of connections. Each callback may create, send on and close connections and may destroy
// the owner: connections only call it while it lives.
class Qo_NetClientNotify {
public:
    Qo_NetClientNotify() = default;
    Qo_NetClientNotify(const Qo_NetClientNotify&) = delete;
    Qo_NetClientNotify& operator=(const Qo_NetClientNotify&) = delete;
    virtual ~Qo_NetClientNotify() = default;

    // Code 0: ready. With any other code (QoConnectResult) the connection is gone: forget it.
    virtual void OnConnect(Qo_NetClient* connection, int code) = 0;
    virtual void OnDisconnect(Qo_NetClient* connection, int reason) = 0;  // a QoDisconnectReason
    virtual void OnReceive(Qo_NetClient* connection, QoPacket& command) = 0;

private:
    friend class Qo_NetClient;
    // Held weakly by the connections, so that they see when this object is gone.
    const std::shared_ptr<Qo_NetClientNotify> m_self{this, [](Qo_NetClientNotify*) {}};
};

// What went one way over a connection.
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
// The device makes it, ticks it and deletes it ten seconds after its socket has closed; the owner
// stops using it after Close, OnDisconnect or a failed OnConnect. It never waits, except that Connect
// looks a host name up. It answers pings, sends its own every 15 seconds, and gives up a peer that has
// been silent for 90. Everything happens on the thread of the main loop.
class Qo_NetClient final : public Qo_NetSocket {
public:
    explicit Qo_NetClient(QoFramePool& frames, int acceptedSocket = -1);
    ~Qo_NetClient() override;

    // The local address may be null or "localhost" for any, the port 0.
    bool Init(const char* localAddress, int localPort, Qo_NetClientNotify* notify);
    bool Connect(const char* host, int port);

    // Refused unless the connection is ready, for a command of 0 or more than 65535 bytes, and while the
    // send buffer is full. Without flush the command leaves at the end of the tick or with the next.
    bool SendPacket(const QoPacket& command, bool flush = true, bool system = false);
    bool SendUnframed(const char* bytes, int length);  // for a peer that plays a broken one

    void Close(uint32_t lingerMs);  // only the first call acts; the socket stays open that long
    void KeepAlive(uint32_t value);
    void SetSeed(uint32_t seed);  // 0 ends the scrambling
    bool SetSendBufferSize(int bytes) { return QoSetSendBufferSize(m_socket, bytes); }
    bool SetRecvBufferSize(int bytes) { return QoSetRecvBufferSize(m_socket, bytes); }

    int GetRoundTripTime() const { return m_roundTripMs; }
    const QoNetTraffic& GetSent() const { return m_sent; }
    const QoNetTraffic& GetReceived() const { return m_received; }

private:
    // The holder's part: the device or the accepting server.
    friend class Qo_NetClientSet;
    friend class Qo_NetServer;
    void Welcome(Qo_NetClientNotify* notify, uint32_t seed);  // makes an accepted connection ready
    void Tick() override;
    void _Close() override;
    void EndClosed();  // after Close: tells the owner, and closes the socket when its time has come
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
    bool m_peerGone = false;  // what it sent before is still delivered
    bool m_closing = false;
    uint32_t m_deadline = 0;  // of the socket after Close, then of this object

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
    int m_keyLength = 0;  // 0: nothing is scrambled
};

}  // namespace qo_lib
