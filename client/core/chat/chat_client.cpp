/*
 * Keeps a connection to the chat server and turns what arrives into stored lines for each channel,
 * a preview, an unread count and a list of players nearby. Tick connects once SetConnectTo has
 * given an address, and OnConnect then registers the player and asks again for the channel on
 * show. Packets go from OnReceive through the message table to the Resive methods, and events
 * announce new lines and neighbours. Requests leave through Send and SendPacket, which report
 * failure when there is no connection.
 */
#include "client/core/chat/chat_client.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "client/core/connections.h"
#include "client/core/game_client.h"
#include "client/core/server_areas.h"
#include "common/data/head_table.h"
#include "common/data/language.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/world/wire.h"
#include "qo_lib/log.h"

using qo_lib::Qo_NetClient;
using qo_lib::qoLog;
using qo_lib::QoPacket;

qo_lib::QoEventDefine CEV_CHAT_LINES("ChatLines", "c");
qo_lib::QoEventDefine CEV_CHAT_TARGET("ChatTarget", "");
qo_lib::QoEventDefine CEV_CHAT_NEARBY("ChatNearby", "");

namespace {

constexpr int kRetrySeconds = 30;
constexpr uint32_t kLingerMs = 1000;
constexpr uint32_t kPreviewSeconds = 30;
constexpr int kMaxUnread = 10;

int16_t OrLastServer(int16_t serverId) {
    return serverId != 0 ? serverId : GetServerRecord();
}

const char* LabelOf(uint8_t channel) {
    switch (channel) {
        case kChatWorld:
            return LanStringFind("UI_CHAT_CHANNEL_WORLD");
        case kChatFamily:
            return LanStringFind("UI_CHAT_CHANNEL_FAMILY");
        case kChatPrivate:
            return LanStringFind("UI_CHAT_CHANNEL_PRIVATE");
        default:
            return "";
    }
}

}  // namespace

CGameChatClt::CGameChatClt() {
    static const Command<CGameChatClt> kMessages[] = {
        {chat2c::kMessages, &CGameChatClt::ResiveChatMsg, "chat2c_messages"},
        {chat2c::kInit, &CGameChatClt::ResiveChatInit, "chat2c_init"},
        {chat2c::kNearby, &CGameChatClt::ResiveLBSInfo, "chat2c_nearby"},
    };
    m_messages.AddCmds(this, kMessages);
}

CGameChatClt::~CGameChatClt() {
    Shutdown();
}

bool CGameChatClt::Init(const qo_lib::QoIni& config) {
    config.GetEntry("chat", "open_chat_level", &m_openLevel);
    config.GetEntry("chat", "send_cool", &m_coolDownSeconds);
    return true;
}

void CGameChatClt::Tick() {
    if (!m_preview.empty() && m_previewEnd < GetServerTime()) m_preview.clear();
    // A connection that is still being set up holds back a new attempt too, since m_connection is
    // already set then.
    if (m_host.empty() || m_connection || m_pause.IsAhead()) return;
    // The pause starts before the attempt, so one that fails at once isn't repeated in the next
    // frame.
    m_pause.Start(kRetrySeconds);
    if (m_port != 0) Connect();
}

void CGameChatClt::Connect() {
    m_connection = OpenConnection(*this);
    if (!m_connection) return;
    qoLog().Info("try to connect chat server %s:%d", m_host.c_str(), m_port);
    if (!m_connection->Connect(m_host.c_str(), m_port)) Close(0);
}

void CGameChatClt::Close(uint32_t lingerMs) {
    m_connected = false;
    CloseConnection(m_connection, lingerMs);
}

// If there was a connection, the new address waits out the pause that Shutdown starts. Otherwise
// Tick tries it as soon as no pause is running.
void CGameChatClt::SetConnectTo(const std::string& host, int port) {
    if (m_connection) Shutdown();
    m_host = host;
    m_port = port;
}

void CGameChatClt::Shutdown() {
    Close(kLingerMs);
    m_pause.Start(kRetrySeconds);
}

void CGameChatClt::OnConnect(Qo_NetClient* connection, int code) {
    // A late report about a connection that has been given up must not change the state of the
    // present one.
    if (connection != m_connection) return;
    if (code != qo_lib::kConnectReady) {
        qoLog().Info("OnConnect chat server failed %d, Will try to connect chat after %d second(s) ", code,
                     kRetrySeconds);
        Close(0);
        return m_pause.Start(kRetrySeconds);
    }
    m_connected = true;
    qoLog().Info("OnConnect chat server ok");
    App()->SetIsReciveChat(App()->IsReciveChat());
    // The registration goes out before the other requests. Without a user it is skipped, and the
    // rest is sent all the same.
    SendRegister(GetUser());
    App()->Location().MarkPending();
    SendGetInfo();
    if (m_shownChannel != kChatNone) SendChangeCannel(m_shownChannel);  // the window has outlived the connection
}

void CGameChatClt::OnDisconnect(Qo_NetClient* connection, int) {
    if (connection == m_connection) Close(0);
}

QoPacket& CGameChatClt::BeginWritePacket(int16_t id) {
    return WritePacket(Packet(), id);
}

bool CGameChatClt::SendPacket(QoPacket& packet) {
    return m_connection && !packet.IsError() && m_connection->SendPacket(packet);
}

bool CGameChatClt::SendChatMsg(uint8_t channel, const std::string& text, int16_t serverId) {
    CGameUser* user = GetUser();
    if (!user) return false;
    if (const std::string refusal = WhyNotTalk(*user, channel); !refusal.empty()) {
        user->SysMsg(refusal.c_str(), kSysMsgTipBox);
        return false;
    }
    // The private partner goes along on every channel, not just on the private one.
    const SChatLine line{OrLastServer(serverId), channel, text, m_privateId, m_privateName};
    if (!Send(c2chat::kMessage, line)) return false;
    // Only a message that was handed over starts the cool-down, so a failed one can be repeated at
    // once. With a cool-down of 5, a message at 1000 blocks the world channel up to 1004, and 1005
    // is free again. Messages on other channels start it too, though WhyNotTalk applies it to the
    // world channel alone.
    m_nextSendTime = GetServerTime() + m_coolDownSeconds;
    return true;
}

std::string CGameChatClt::WhyNotTalk(const CGameUser& user, uint8_t channel) const {
    if (!IsConnected()) return LanStringFind("CHAT_NO_LINK");
    if (channel == kChatPrivate && m_privateId == 0) return LanStringFind("CHAT_NO_TARGET");
    // The level and the cool-down below count for the world channel only.
    if (channel != kChatWorld) return "";
    if (user.GetLevel() < m_openLevel) return FormatText(LanStringFind("CHAT_NOT_LEVEL1"), m_openLevel);
    return GetServerTime() < m_nextSendTime ? LanStringFind("CHAT_NOT_COOL") : "";
}

// Who has joined another family or camp hears only that one.
void CGameChatClt::ForgetFormerCircles() {
    const CGameUser* user = GetUser();
    if (!user) return;
    const std::pair<EChatChannel, uint64_t> circles[] = {{kChatFamily, user->family.id},
                                                         {kChatCountry, user->campWar.camp}};
    for (const auto& [channel, circle] : circles) {
        SChatMsgMgr& kept = m_channels[channel - kChatWorld];
        // Having no circle clears nothing: the lines stay until the player joins a different one.
        // Going from family 7 to none and back to 7 keeps them, while going on to 9 empties the
        // channel.
        if (circle == 0 || circle == kept.circle) continue;
        // Lines that came before any circle was noted are kept and count as the new one's. A reset
        // also sets lastMessageId back to 0, so the next channel request doesn't refer to the
        // former circle's messages.
        if (kept.circle != 0) kept = {};
        kept.circle = circle;
    }
}

bool CGameChatClt::SendChangeCannel(uint8_t channel, int16_t serverId) {
    // This has to come before lastMessageId is read below, because it may reset it.
    ForgetFormerCircles();
    // The channel is noted even when sending fails; OnConnect then asks for it once the connection
    // is there.
    m_shownChannel = channel;
    const SChatMsgMgr* kept = GetChannel(channel);
    const SChannelChange change{OrLastServer(serverId), channel, kept ? kept->lastMessageId : 0};
    return Send(c2chat::kChangeChannel, change);
}

bool CGameChatClt::SendRegister(const CGameUser* user, int16_t serverId) {
    if (!user) return false;
    const SChatRegistration player{OrLastServer(serverId), user->GetDbId(),   user->name,
                                   App()->GetChatLevel(),  user->family.id,   user->family.name,
                                   user->profile.headId,   user->campWar.camp};
    return Send(c2chat::kRegister, player);
}

bool CGameChatClt::SendGetInfo() {
    return Send(c2chat::kGetInfo);
}

void CGameChatClt::SetPrivateInfo(uint64_t userId, std::string name) {
    m_privateId = userId;
    m_privateName = std::move(name);
    Broadcast(CEV_CHAT_TARGET);
}

const SChatMsgMgr* CGameChatClt::GetChannel(uint8_t channel) const {
    // This is also the range check that ResiveChatMsg makes before it indexes the array with a
    // number from the server.
    return channel >= kChatWorld && channel <= kChatCountry ? &m_channels[channel - kChatWorld] : nullptr;
}

void CGameChatClt::OnReceive(Qo_NetClient* connection, QoPacket& in) {
    int16_t id = 0;
    if (connection == m_connection && in.ReadShort(id)) m_messages.RecvCmd(id, in);
}

// Of a damaged batch the whole messages are kept.
void CGameChatClt::ResiveChatMsg(SSentBatch&& told) {
    SChatBatch batch;
    const bool isWhole = told.Read(batch);
    // A whole batch without messages passes, since its lastMessageId still counts. A damaged one
    // from which no message could be read is dropped.
    if (!GetChannel(batch.channel) || (!isWhole && batch.messages.empty())) return;

    // If this ran after the new lines were stored, it could delete them along with those of the
    // former circle.
    ForgetFormerCircles();
    SChatMsgMgr& kept = m_channels[batch.channel - kChatWorld];
    kept.lastMessageId = batch.lastMessageId;
    // The text is converted before Announce, so that the preview and the stored line read the
    // same.
    for (SChatMsgInfo& message : batch.messages) message.text = TellText(message.text);
    // Announce must see the batch before the loop below moves the messages out of it.
    Announce(batch);
    for (SChatMsgInfo& message : batch.messages) {
        kept.messages.push_back(std::move(message));
        // The oldest line makes room: with 30 kept, a batch of 4 pushes out the first 4.
        if (kept.messages.size() > SChatMsgMgr::kMaxMessages) kept.messages.pop_front();
    }

    // Lines of a channel that isn't on show have come although the player doesn't receive them, so
    // the server is told again which channel is shown.
    if (batch.channel != m_shownChannel && !App()->IsReciveChat()) SendChangeCannel(m_shownChannel);
    Broadcast(CEV_CHAT_LINES, batch.channel);
}

// What the HUD shows of it. It leaves out blocked players as well.
void CGameChatClt::Announce(const SChatBatch& batch) {
    const auto isHeard = [](const SChatMsgInfo& message) {
        return !GetUser() || !GetUser()->IsChatBlack(message.senderId);
    };
    // The search runs from the end, so the preview gets the newest line that isn't from a blocked
    // player. Blocked lines are still stored in the channel.
    const auto newest = std::find_if(batch.messages.rbegin(), batch.messages.rend(), isHeard);
    if (newest == batch.messages.rend()) return;
    LoadLastChat(batch.channel, *newest);
    // The count goes up by one for each batch, not for each message: a batch of 5 adds 1. It stops
    // at 10.
    if (batch.channel != m_shownChannel && App()->IsReciveChat()) m_unread = std::min(m_unread + 1, kMaxUnread);
}

void CGameChatClt::LoadLastChat(uint8_t channel, const SChatMsgInfo& message) {
    m_previewEnd = GetServerTime() + kPreviewSeconds;
    std::string sender = LabelOf(channel) + message.senderName;
    if (channel == kChatPrivate) sender += LanStringFind("UI_CHAT_TALK_TO_ME");
    m_preview = FormatText(LanStringFind("LABELLED"), sender, message.text);
}

void CGameChatClt::ResiveChatInit(CGameUser& user, uint32_t startTime) {
    user.chat.startTime = startTime;
}

// Also shows what could be read of a damaged list.
void CGameChatClt::ResiveLBSInfo(SSentNeighbours&& told) {
    const CLocation& here = App()->Location();
    SNearbyPlayers players;
    told.Read(players);
    nearbyPlayers.clear();
    for (const SNearbyPlayer& player : players) {
        const double distance = GetDistance(here.GetLatitude(), here.GetLongitude(), player.latitude, player.longitude);
        nearbyPlayers.push_back({player.userId, player.name, HeadFrame(player.head), player.serverId, player.latitude,
                                 player.longitude, player.level, static_cast<float>(distance)});
    }
    Broadcast(CEV_CHAT_NEARBY);
}

// The haversine formula on a sphere. From latitude 0 to 1 on the same longitude, the sum is about
// 0.0000762 and the angle 0.01745, which gives about 111.3 km. Points that are closer than 0.1 km,
// or the same, give 0.1.
double CGameChatClt::GetDistance(double latitude1, double longitude1, double latitude2, double longitude2) {
    constexpr double kEarthRadius = 6378.137;
    constexpr double kNearest = 0.1;
    const auto radians = [](double degrees) { return degrees * M_PI / 180; };
    const auto haversine = [&](double degrees) { return std::pow(std::sin(radians(degrees) / 2), 2); };

    const double across = std::cos(radians(latitude1)) * std::cos(radians(latitude2));
    // A coordinate that is no number makes this sum NaN. fmin then yields 1, so the result is half
    // the way round the sphere, about 20037.5 km, and the player seems as far away as possible.
    const double sum = haversine(latitude1 - latitude2) + across * haversine(longitude1 - longitude2);
    // Rounding lifts the sum above 1 for opposite points. Unlike min and max, these two pass over what is no number.
    return std::fmax(2 * std::asin(std::sqrt(std::fmin(sum, 1))) * kEarthRadius, kNearest);
}
