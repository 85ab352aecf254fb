#pragma once

#include <array>
#include <deque>
#include <string>
#include <vector>

#include "client/core/deadline.h"
#include "common/protocol/chat_server.h"
#include "common/world/cmd_channel.h"
#include "common/world/events.h"
#include "qo_lib/net_client.h"

namespace qo_lib {
class QoIni;
}

class CGameUser;

extern qo_lib::QoEventDefine CEV_CHAT_LINES;   // uint8 channel: it has new messages
extern qo_lib::QoEventDefine CEV_CHAT_TARGET;  // the player has chosen somebody for private messages
extern qo_lib::QoEventDefine CEV_CHAT_NEARBY;  // the list of players nearby has arrived

struct SChatMsgMgr {
    static constexpr size_t kMaxMessages = 30;

    uint32_t lastMessageId = 0;
    std::deque<SChatMsgInfo> messages;  // the oldest first
    uint64_t circle = 0;                // the family or camp that they are from
};

// A player nearby, as shown in the duel hall.
struct BaiDuUserInfo {
    uint64_t userId = 0;
    std::string name;
    std::string headPicture;
    int serverId = 0;
    double latitude = 0;
    double longitude = 0;
    int16_t level = 0;
    float distance = 0;  // in kilometres
};

// The connection to the chat server, with the newest messages of each channel. The application object owns it.
//
// It is idle until the game server has named the chat server. From then on it connects by itself, at most every 30
// seconds. Messages that are sent without a connection are lost. A server id of 0 means that of the last login.
class CGameChatClt : public qo_lib::Qo_NetClientNotify {
public:
    CGameChatClt();
    ~CGameChatClt() override;

    bool Init(const qo_lib::QoIni& config);
    void Tick();
    void SetConnectTo(const std::string& host, int port);
    void Shutdown();
    bool IsConnected() const { return m_connection && m_connected; }

    static qo_lib::QoPacket& BeginWritePacket(int16_t id);  // it begins the shared packet
    bool SendPacket(qo_lib::QoPacket& packet);
    template <class... Fields, class... Given>
    bool Send(const Message<Fields...>& message, const Given&... given) {
        qo_lib::QoPacket& request = BeginWritePacket(message);
        (WriteField<Fields>(request, given), ...);
        return SendPacket(request);
    }

    // False when the message can't be sent; the player is told why.
    bool SendChatMsg(uint8_t channel, const std::string& text, int16_t serverId = 0);
    // The player reads this channel from now on, so nothing on it counts as unread; kChatNone leaves all.
    bool SendChangeCannel(uint8_t channel, int16_t serverId = 0);
    bool SendRegister(const CGameUser* user, int16_t serverId = 0);
    bool SendGetInfo();

    void SetPrivateInfo(uint64_t userId, std::string name);
    uint64_t GetPrivateId() const { return m_privateId; }
    const std::string& GetPrivateName() const { return m_privateName; }

    const SChatMsgMgr* GetChannel(uint8_t channel) const;  // null for a number that is no channel
    const std::string& GetPreview() const { return m_preview; }
    int GetUnreadCount() const { return m_unread; }
    void ClearUnreadCount() { m_unread = 0; }

    static double GetDistance(double latitude1, double longitude1, double latitude2, double longitude2);  // in km

    void OnConnect(qo_lib::Qo_NetClient* connection, int code) override;
    void OnDisconnect(qo_lib::Qo_NetClient* connection, int reason) override;
    void OnReceive(qo_lib::Qo_NetClient* connection, qo_lib::QoPacket& in) override;

    std::vector<BaiDuUserInfo> nearbyPlayers;  // of the latest answer

private:
    void Connect();
    void Close(uint32_t lingerMs);
    std::string WhyNotTalk(const CGameUser& user, uint8_t channel) const;  // empty when the player may
    void ForgetFormerCircles();
    void Announce(const SChatBatch& batch);
    void LoadLastChat(uint8_t channel, const SChatMsgInfo& message);
    void ResiveChatMsg(SSentBatch&& told);
    void ResiveChatInit(CGameUser& user, uint32_t startTime);
    void ResiveLBSInfo(SSentNeighbours&& told);

    CCmdChannel m_messages{"CGameChatClt"};
    std::string m_host;
    int m_port = 0;
    qo_lib::Qo_NetClient* m_connection = nullptr;
    bool m_connected = false;
    CDeadline m_pause;  // before the next attempt

    std::array<SChatMsgMgr, kChatCountry> m_channels;  // the first is the world's
    uint64_t m_privateId = 0;
    std::string m_privateName;
    uint8_t m_shownChannel = kChatNone;
    int m_unread = 0;
    std::string m_preview;
    uint32_t m_previewEnd = 0;

    int16_t m_openLevel = 0;
    int16_t m_coolDownSeconds = 0;
    uint32_t m_nextSendTime = 0;
};
