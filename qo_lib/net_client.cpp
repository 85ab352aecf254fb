/*
 * Drives a framed connection from the connect attempt through the seed handshake to its end. Tick
 * advances the state: Poll sends waiting bytes and cuts received ones into queued frames, then
 * HandleNextFrame unpacks them and calls the owner. Outgoing commands pass from SendPacket through
 * AppendFrame into the send buffer, which Flush empties as far as the socket allows. Ending takes
 * several steps: End records the reason, Close sets a deadline, EndClosed tells the owner, and
 * _Close frees the socket and the buffers.
 */
#include "qo_lib/net_client.h"

#include <cstring>

#include "qo_lib/frame.h"
#include "qo_lib/log.h"
#include "qo_lib/packet.h"
#include "qo_lib/time.h"

namespace qo_lib {
namespace {

constexpr int kReceiveBufferSize = 131077;
constexpr int kSendBufferSize = 262154;
constexpr uint32_t kPingIntervalMs = 15001;
constexpr uint16_t kLastSequence = 65000;
constexpr int kMaxPort = 65535;

// These values travel in the frames, so both ends must use the same ones.
enum SystemFrame : short { kSeed = 1, kPing = 2, kPong = 3 };

bool IsPast(uint32_t start, uint32_t limitMs) {
    return QoTime::Elapsed(start, QoTime::nowMSecond) > limitMs;
}

// Always returns true, so that the address getters can chain it behind a lookup that may fail.
bool CopyAddress(const QoSocketAddress& address, std::string* text, int* port, uint32_t* ipv4) {
    if (text) *text = address.text;
    if (port) *port = address.port;
    if (ipv4) *ipv4 = address.ipv4;
    return true;
}

}  // namespace

// The call is qualified because a destructor doesn't reach the overrides of derived classes, which
// clean up in their own destructors.
Qo_NetSocket::~Qo_NetSocket() {
    Qo_NetSocket::_Close();
}

void Qo_NetSocket::_Close() {
    if (m_socket >= 0) QoCloseSocket(m_socket);
    m_socket = -1;
    m_closed = true;
}

bool Qo_NetSocket::GetLocalAddr(std::string* text, int* port, uint32_t* ipv4) const {
    QoSocketAddress address;
    return QoGetLocalAddress(m_socket, address) && CopyAddress(address, text, port, ipv4);
}

bool Qo_NetSocket::GetRemoteAddr(std::string* text, int* port, uint32_t* ipv4) const {
    QoSocketAddress address = m_peer;
    // Port 0 means that m_peer hasn't been filled yet. Only then is the socket asked, so a stored
    // address outlives the socket.
    return (address.port || QoGetRemoteAddress(m_socket, address)) && CopyAddress(address, text, port, ipv4);
}

// The figures move on only when data is counted. With 300 bytes in second 10 and the next 50 in
// second 14, bytesLastSecond becomes 300 and bytesThisSecond 50.
void QoNetTraffic::Count(int count) {
    const uint32_t now = QoTime::nowSecond;
    if (now != second) {
        second = now;
        bytesLastSecond = bytesThisSecond;
        bytesThisSecond = 0;
    }
    bytes += count;
    bytesThisSecond += count;
}

// The buffers are large and mostly unused, so they aren't cleared.
Qo_NetClient::Qo_NetClient(QoFramePool& frames, int acceptedSocket)
    : m_frames(frames),
      m_accepted(acceptedSocket >= 0),
      m_receiveBuffer(new char[kReceiveBufferSize]),
      m_sendBuffer(new char[kSendBufferSize]) {
    m_socket = acceptedSocket;
}

Qo_NetClient::~Qo_NetClient() {
    Qo_NetClient::_Close();
}

bool Qo_NetClient::Init(const char* localAddress, int localPort, Qo_NetClientNotify* notify) {
    if (m_socket >= 0 || m_closing || localPort < 0 || localPort > kMaxPort) return false;
    m_socket = QoBindClient(localAddress, static_cast<uint16_t>(localPort));
    if (m_socket < 0) return false;
    if (notify) m_notify = notify->m_self;
    return true;
}

// Only a connect that fails to start is reported through OnConnect, and that happens before this
// returns. The earlier refusals just return false and leave the state unchanged.
bool Qo_NetClient::Connect(const char* host, int port) {
    uint32_t ipv4 = 0;
    if (m_socket < 0 || m_closing || m_state != kNetIdle) return false;
    if (port < 1 || port > kMaxPort || !QoResolve(host, ipv4)) return false;
    SetOptions();
    if (!QoStartConnect(m_socket, ipv4, static_cast<uint16_t>(port))) {
        FailConnect(kConnectRefused);
        return false;
    }
    // The clock is read after the name lookup, so the time spent there doesn't count against the
    // connect limit.
    m_connectStart = QoTime::Milliseconds();
    m_state = kNetConnecting;
    return true;
}

void Qo_NetClient::SetOptions() {
    QoDisableBuffering(m_socket);
    SetRecvBufferSize(kReceiveBufferSize);
    SetSendBufferSize(kSendBufferSize);
}

void Qo_NetClient::Welcome(Qo_NetClientNotify* notify, uint32_t seed) {
    m_notify = notify->m_self;
    QoNonblocking(m_socket);
    SetOptions();
    QoGetRemoteAddress(m_socket, m_peer);
    // Without a start value here, the silence check in Poll would measure from 0.
    m_lastReceive = m_lastPing = QoTime::nowMSecond;
    // SendPacket refuses everything in any other state, so this must come before the seed is sent.
    m_state = kNetReady;
    SendSystemFrame(kSeed, seed);
    Flush();
    SetSeed(seed);
}

void Qo_NetClient::SetSeed(uint32_t seed) {
    m_key = DeriveFrameKey(seed);
    // A length of 0 is what switches scrambling off in AppendFrame; the key itself is then not
    // used.
    m_keyLength = seed ? static_cast<int>(m_key.size()) : 0;
}

// True means that the command is in the send buffer, not that it has left. A failing Flush isn't
// reported here; Poll notices the loss later.
bool Qo_NetClient::SendPacket(const QoPacket& command, bool flush, bool system) {
    if (m_state != kNetReady) return false;
    QoNetPacket* frame = m_frames.Take();
    const bool sent = frame->AddCmdPacket(command) && AppendFrame(*frame, system);
    frame->Release();
    if (sent && flush) Flush();
    return sent;
}

bool Qo_NetClient::SendUnframed(const char* bytes, int length) {
    // As in AppendFrame, the buffer is never filled to its last byte: when empty it takes at most
    // 262153 bytes.
    if (m_state != kNetReady || length < 0 || length >= kSendBufferSize - m_sendFill) return false;
    std::memcpy(&m_sendBuffer[m_sendFill], bytes, static_cast<size_t>(length));
    m_sendFill += length;
    return Flush();
}

// When the buffer is full, the command is lost, but its number is still used up.
bool Qo_NetClient::AppendFrame(QoNetPacket& frame, bool system) {
    // Numbers run from 1 to 65000 and then start at 1 again; 0 is only the value before the first
    // frame.
    m_sequence = m_sequence < kLastSequence ? m_sequence + 1 : 1;
    frame.SetSeq(m_sequence);
    if (system) {
        // System frames stay unscrambled, so the client can read the seed before it has a key.
        frame.SetSysPacket();
    } else {
        if (m_keyLength > 0) frame.Encrypt(m_key.data(), m_keyLength);
        frame.Compress();
    }
    // The size is taken only now, because compressing may change it.
    const int size = frame.GetTotalSize();
    if (m_sendFill + size >= kSendBufferSize) return false;
    std::memcpy(&m_sendBuffer[m_sendFill], frame.GetData(), static_cast<size_t>(size));
    m_sendFill += size;
    ++m_sent.frames;
    m_sent.Count(size);
    return true;
}

void Qo_NetClient::SendSystemFrame(short type, uint32_t value) {
    QoPacket command(sizeof(type) + sizeof(value));
    command << type << value;
    SendPacket(command, false, true);
}

// The peer sends the value back in its pong, which takes it for the sending time. A ping with 5000
// whose pong is handled at 5040 gives a round trip of 40 ms.
void Qo_NetClient::KeepAlive(uint32_t value) {
    SendSystemFrame(kPing, value);
    Flush();
}

// False when the connection is lost.
bool Qo_NetClient::Flush() {
    const int sent = QoSend(m_socket, m_sendBuffer.get(), m_sendFill);
    if (sent < 0) return false;
    // The socket may take only a part. If 1000 bytes wait and 600 are sent, the other 400 move to
    // the front and go first next time.
    m_sendFill -= sent;
    if (sent > 0) std::memmove(m_sendBuffer.get(), &m_sendBuffer[sent], static_cast<size_t>(m_sendFill));
    return true;
}

void Qo_NetClient::Tick() {
    if (m_closed) return;
    if (m_state == kNetSeeding || m_state == kNetReady) Poll();

    if (m_state == kNetConnecting) {
        PollConnect();
    } else if (m_state == kNetSeeding) {
        HandleNextFrame();
        // The limit runs from the start of the connect, so connecting and waiting for the seed
        // share it.
        if (m_state == kNetSeeding && IsPast(m_connectStart, kConnectLimitMs)) {
            qoLog().Error("connecting timeout");
            FailConnect(kConnectTimeout);
        }
    } else {
        // The state is tested again before each frame, because a callback may close the server and
        // with it this connection, whose buffers are then gone.
        while (m_state == kNetReady && HandleNextFrame()) {
        }
        if (m_state == kNetReady) Flush();  // the answers
    }

    // Frames that arrived before the loss are handled first, so the end waits until the queue is
    // empty.
    if (m_peerGone && m_queue.GetCount() == 0) End(kClosedByPeer);
    // This only marks the connection. The owner hears of it when the holder next calls EndClosed.
    if (m_state == kNetClosing) Close(0);
}

void Qo_NetClient::PollConnect() {
    const QoConnectResult result = QoPollConnect(m_socket, m_connectStart);
    if (result == kConnectPending) return;
    if (result != kConnectReady) return FailConnect(result);
    m_lastReceive = m_lastPing = QoTime::nowMSecond;
    // The socket is connected, but commands are refused until the server's seed arrives.
    m_state = kNetSeeding;
}

void Qo_NetClient::Poll() {
    bool lost = false;
    if (m_state == kNetReady) {
        const uint32_t now = QoTime::nowMSecond;
        if (QoTime::Elapsed(m_lastPing, now) >= kPingIntervalMs) {
            KeepAlive(now);
            m_lastPing = now;
        }
        if (IsPast(m_lastReceive, kSilenceLimitMs)) return End(kClosedSilent);
        lost = !Flush();
    } else if (m_queue.GetCount() > 0) {
        return;  // before the seed arrives, one frame is handled per tick; the rest waits in the socket
    }

    // A peer may send a reason and close immediately. So its data is read even when sending fails.
    const int count = QoReceive(m_socket, &m_receiveBuffer[m_unread], kReceiveBufferSize - m_unread);
    if (count > 0) {
        m_unread += count;
        m_received.Count(count);
        m_lastReceive = QoTime::nowMSecond;
        ReadInPak();
    } else if (count < 0 || lost) {
        // A failed send counts only when nothing was read. While data still arrives, the next tick
        // tries to send again.
        m_peerGone = true;
    }
}

// Cuts the received bytes into frames.
void Qo_NetClient::ReadInPak() {
    int offset = 0;
    // Zero ends the loop and keeps the rest for later. With 250 unread bytes that hold two frames
    // of 100, the last 50 move to the front and the next read continues behind them.
    while (const int size = QoNetPacket::Recognise(&m_receiveBuffer[offset], m_unread - offset)) {
        // Frames that were cut before the bad data stay in the queue unhandled, and _Close
        // releases them.
        if (size < 0) return End(kClosedBadData);
        QoNetPacket* frame = m_frames.Take();
        frame->CopyFrame(&m_receiveBuffer[offset], size);
        m_queue.Push(frame);
        offset += size;
    }
    m_unread -= offset;
    if (offset > 0) std::memmove(m_receiveBuffer.get(), &m_receiveBuffer[offset], static_cast<size_t>(m_unread));
}

// Frames are only unscrambled here, because the previous frame may have brought the seed.
bool Qo_NetClient::HandleNextFrame() {
    QoNetPacket* frame = m_queue.Pop();
    if (!frame) return false;
    ++m_received.frames;
    if (frame->IsEncrypt()) frame->Decrypt(m_key.data(), m_keyLength);
    frame->Uncompress();

    QoPacket command;
    frame->AttachCmdPacket(command);
    if (frame->IsSysPacket()) {
        HandleSystemFrame(command);
    } else if (m_state == kNetReady) {
        // Ordinary commands that arrive before the seed are dropped.
        if (Qo_NetClientNotify* notify = Notify()) notify->OnReceive(this, command);
    }
    frame->Release();
    return true;
}

void Qo_NetClient::HandleSystemFrame(QoPacket& command) {
    short type = 0;
    uint32_t value = 0;
    command << type << value;
    if (command.IsError()) return;

    if (type == kPing) {
        SendSystemFrame(kPong, value);
    } else if (type == kPong) {
        m_roundTripMs = static_cast<int>(QoTime::Elapsed(value, QoTime::nowMSecond));
    } else if (type == kSeed && !m_accepted) {
        SetSeed(value);
        // The state is set before the callback, so that the owner can send from within OnConnect.
        m_state = kNetReady;
        QoGetRemoteAddress(m_socket, m_peer);
        if (Qo_NetClientNotify* notify = Notify()) notify->OnConnect(this, kConnectReady);
    }
}

void Qo_NetClient::FailConnect(QoConnectResult code) {
    End(code == kConnectTimeout ? kClosedSilent : kClosedConnectError);
    Qo_NetClientNotify* notify = Notify();
    // The owner is forgotten before the call, so a failed connect isn't followed by OnDisconnect.
    m_notify.reset();
    if (notify) notify->OnConnect(this, code);
}

void Qo_NetClient::End(QoDisconnectReason reason) {
    if (m_state == kNetClosing) return;
    m_state = kNetClosing;
    // An earlier Close keeps its reason: if the peer hangs up while the connection lingers, the
    // owner is still told kClosedByOwner.
    if (!m_closing) m_reason = reason;
}

void Qo_NetClient::Close(uint32_t lingerMs) {
    if (m_closing) return;
    m_closing = true;
    m_deadline = QoTime::nowMSecond + lingerMs;
}

// Runs again on each pass of the holder. Clearing m_notify makes the report happen once, while the
// socket stays open until the deadline.
void Qo_NetClient::EndClosed() {
    if (!m_closing) return;
    Qo_NetClientNotify* notify = Notify();
    m_notify.reset();
    if (notify) notify->OnDisconnect(this, m_reason);
    if (QoTime::IsReached(m_deadline, QoTime::nowMSecond)) _Close();
}

// Replaces the deadline of an earlier Close, so a lingering connection is cut short too.
void Qo_NetClient::EndNow() {
    if (m_closed) return;
    m_closing = true;
    m_deadline = QoTime::nowMSecond;
    EndClosed();
}

void Qo_NetClient::_Close() {
    // Later calls from EndClosed must stop here, or they would keep pushing the deletion back.
    if (m_closed) return;
    Qo_NetSocket::_Close();
    m_closing = true;
    m_state = kNetClosing;
    // From here on the deadline means when the object may be deleted.
    m_deadline = QoTime::nowMSecond + kDeleteDelayMs;
    while (QoNetPacket* frame = m_queue.Pop()) frame->Release();
    // A server may lose many connections within the delay.
    m_receiveBuffer.reset();
    m_sendBuffer.reset();
    m_sendFill = 0;
}

bool Qo_NetClient::IsDeletable() const {
    return m_closed && QoTime::IsReached(m_deadline, QoTime::nowMSecond);
}

}  // namespace qo_lib
