#pragma once

#include <functional>
#include <vector>

#include "client/core/awaited_replies.h"
#include "client/core/unanswered_requests.h"
#include "common/protocol/login_server.h"
#include "qo_lib/net_client.h"

struct SNetInfo {
    int32_t roundTripMs = -1;  // without a connection
    int32_t framesSent = 0;
    int32_t framesReceived = 0;
    int32_t bytesSent = 0;
    int32_t bytesReceived = 0;
    int32_t bytesSentLastSecond = 0;
    int32_t bytesReceivedLastSecond = 0;
};

// The one connection to the login server and later the game server, with the way of requests and commands over it.
//
// Every Connect ends in CEV_CONNECTSERVER_OK or CEV_CONNECTSERVER_FAILED, unless Connect or Disconnect is called
// before; a failure may be told from inside the call. Nothing is heard any more of a connection that was replaced.
class CServerLink : private qo_lib::Qo_NetClientNotify {
public:
    using Dispatch = std::function<bool(int id, qo_lib::QoPacket&)>;  // true when the command was handled

    explicit CServerLink(Dispatch dispatch) : m_dispatch(std::move(dispatch)) {}

    bool Connect();     // to "address", in place of the present connection
    void Disconnect();  // CEV_DISCONNECT_SERVER follows in the next network tick, unless Connect comes first
    void Shutdown();    // silently, leaving time for the last words to go out; the link is as new then
    bool IsConnected() const { return m_state == EState::kUp; }  // not yet during CEV_CONNECTSERVER_OK
    bool SendsAtOnce() const { return IsReady() && !hold; }      // what is only worth asking now waits for that
    bool HasConnection() const { return m_connection != nullptr; }

    // While "hold" is set or no connection is ready, the request goes into the player's buffer instead; whoever
    // brings the connection up has to flush that. False when it is lost.
    //
    // A second tap on a button is no second request: while the answer to the first may still come, the same once more
    // is dropped, and counts as sent.
    static constexpr int16_t kSameSystem = -1;
    bool Send(qo_lib::QoPacket& request, int16_t replyId, ERefusal refusal = ERefusal::kInReply,
              int16_t replySystem = kSameSystem);
    bool SendNow(const qo_lib::QoPacket& packet);  // past "hold" and the buffer; the buffer is flushed this way

    CAwaitedReplies& AwaitedReplies() { return m_awaited; }
    void OnMessage(int16_t system) { m_unanswered.Answer(system); }
    bool GiveUpWaiting();  // awaited requests that have not gone out leave the buffer; true when there were any
    SNetInfo GetNetInfo() const;
    int64_t GetNetBytes() const;  // both ways, of all connections so far

    SServerAddress address;
    bool hold = false;
    bool autoReconnect = true;

private:
    enum class EState { kDown, kConnecting, kGreeting, kUp };
    struct SBuffered {
        int offset;
        int size;
    };

    void OnConnect(qo_lib::Qo_NetClient* connection, int error) override;
    void OnDisconnect(qo_lib::Qo_NetClient* connection, int reason) override;
    void OnReceive(qo_lib::Qo_NetClient* connection, qo_lib::QoPacket& packet) override;

    bool IsReady() const { return m_state == EState::kGreeting || m_state == EState::kUp; }
    void Close(uint32_t lingerMs);
    void Fail(int error);

    const Dispatch m_dispatch;
    qo_lib::Qo_NetClient* m_connection = nullptr;
    const qo_lib::Qo_NetClient* m_dismissed = nullptr;  // closed by Disconnect; its end is still to be told
    EState m_state = EState::kDown;
    int64_t m_closedBytes = 0;
    CAwaitedReplies m_awaited;
    CUnansweredRequests m_unanswered;
    std::vector<SBuffered> m_awaitedInBuffer;  // the oldest first
};
