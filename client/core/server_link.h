#pragma once

#include <functional>
#include <map>
#include <string>
#include <utility>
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

// The only connection to the login server and later the game server. All requests and commands go through it.
//
// Every Connect ends in CEV_CONNECTSERVER_OK or CEV_CONNECTSERVER_FAILED, unless Connect or Disconnect is called
// before. A failure may be reported during the call. A connection that was replaced isn't heard any more.
class CServerLink : private qo_lib::Qo_NetClientNotify {
public:
    using Dispatch = std::function<bool(int id, qo_lib::QoPacket&)>;  // true when the command was handled

    explicit CServerLink(Dispatch dispatch) : m_dispatch(std::move(dispatch)) {}

    bool Connect();     // to "address"; replaces the current connection
    void Disconnect();  // CEV_DISCONNECT_SERVER follows in the next network tick, unless Connect comes first
    void Shutdown();    // silently, leaving time for the last words to go out; the link is as new then
    bool IsConnected() const { return m_state == EState::kUp; }  // not yet during CEV_CONNECTSERVER_OK
    bool SendsAtOnce() const { return IsReady() && !hold; }      // what is only worth asking now waits for that
    bool HasConnection() const { return m_connection != nullptr; }

    // While "hold" is set or no connection is ready, the request goes into the player's buffer instead. The code that
    // restores the connection must flush the buffer. False when the request is lost.
    //
    // A second tap on a button sends nothing: a request with replyId 0 that repeats the latest one to its system is
    // dropped, and counts as sent, while an answer to the first can still be on its way.
    bool Send(qo_lib::QoPacket& request, int16_t replyId, ERefusal refusal = ERefusal::kInReply,
              std::optional<int16_t> replySystem = {});  // by default the request's own
    bool SendNow(const qo_lib::QoPacket& packet);  // ignores "hold" and the buffer; this is how the buffer is flushed

    // For a request that must arrive, such as the outcome of a fight. The link keeps it until the reply has come or the
    // request is withdrawn. The code that restores the connection must call SendKept, which sends it again. It never
    // enters the player's buffer. A newer request with the same reply takes its place.
    bool SendUntilAnswered(qo_lib::QoPacket& request, int16_t replySystem, int16_t replyId);
    void Withdraw(int16_t replySystem, int16_t replyId) { m_kept.erase({replySystem, replyId}); }
    void SendKept() const;

    CAwaitedReplies& AwaitedReplies() { return m_awaited; }
    void OnMessage(int16_t system, int16_t id) {
        m_unanswered.Answer(system);
        Withdraw(system, id);
    }
    bool GiveUpWaiting();  // removes awaited requests that haven't been sent from the buffer; true when there were any
    SNetInfo GetNetInfo() const;
    int64_t GetNetBytes() const;  // in both directions, for all connections so far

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
    const qo_lib::Qo_NetClient* m_dismissed = nullptr;  // closed by Disconnect; its end hasn't been reported yet
    EState m_state = EState::kDown;
    int64_t m_closedBytes = 0;
    CAwaitedReplies m_awaited;
    CUnansweredRequests m_unanswered;
    std::vector<SBuffered> m_awaitedInBuffer;                   // the oldest first
    std::map<std::pair<int16_t, int16_t>, std::string> m_kept;  // by the system and number of the reply
};
