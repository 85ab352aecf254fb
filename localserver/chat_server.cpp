#include "localserver/chat_server.h"

#include <algorithm>
#include <cmath>

#include "common/data/language.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"
#include "localserver/game/family.h"
#include "localserver/people/neighbours.h"
#include "localserver/people/small_talk.h"
#include "qo_lib/ini.h"

namespace localserver {
namespace {

constexpr size_t kKeptLines = 200;  // of a channel, over all its circles
constexpr size_t kLinesInBatch = 30;
constexpr size_t kLongestText = 1000;
constexpr size_t kMostNearby = 100;

// Must hold before a number from a client is used to pick lines or last ids.
bool IsChannel(uint8_t channel) {
    return channel >= kChatWorld && channel <= kChatCountry;
}

// Players hear each other on a channel when this number is the same. With 0 they hear nobody.
uint64_t CircleOf(const Player& player, uint8_t channel) {
    // The id under which the server is listed, not its own, so merged servers talk together: areas
    // 1 and 3 both give 1.
    const auto area = static_cast<uint64_t>(player.area.listedAs);
    switch (channel) {
        case kChatWorld:
            return area;
        case kChatFamily:
            return player.user->family.id;
        case kChatCountry:
            // Packs both numbers into one, so equal camps of different servers stay apart: area 2
            // with camp 3 gives 2 * 256 + 3 = 515. This needs camps below 256.
            return player.user->campWar.camp ? area << 8 | player.user->campWar.camp : 0;
        default:
            // On the private channel the circle is the speaker, so that he sees his own lines. The
            // other side is reached through the target's id.
            return player.roleId;
    }
}

SChatMsgInfo SaidBy(const CGameUser& user, const std::string& text) {
    SChatMsgInfo info;
    info.senderName = user.name;
    info.senderId = user.GetDbId();
    info.senderLevel = static_cast<int16_t>(user.GetLevel());
    info.time = GetServerTime();
    info.text = AsWritten(text);
    info.head = user.profile.headId;
    info.familyName = user.family.name;
    return info;
}

bool IsPlain(const std::string& text) {
    // Refuses control characters, line breaks among them. The byte must be unsigned: as a negative
    // char, each byte of a Chinese character would count as less than a blank.
    return std::none_of(text.begin(), text.end(), [](unsigned char byte) { return byte < ' ' || byte == 127; });
}

}  // namespace

ChatServer::ChatServer(Realm& realm) : FramedServer(realm.faults, false), m_realm(realm) {
    qo_lib::QoIni client;
    client.LoadFile("client_game.ini");
    client.GetEntry("chat", "open_chat_level", &m_openLevel);
    client.GetEntry("chat", "send_cool", &m_coolDownSeconds);
    m_bannedWords.AddBannedByCsv("banned_name.csv", "Banned");
}

void ChatServer::Tick() {
    // Each answer waits equally long, so the queue is in order of time and a look at its front is
    // enough.
    while (!m_answers.empty() && m_answers.front().time <= GetServerTime()) {
        // A copy, because the next line destroys the original.
        const Answer answer = m_answers.front();
        m_answers.pop_front();
        const SChatMsgInfo line = SaidByStandIn(*answer.area, answer.standIn, PrivateAnswer(m_lastId));
        Say(kChatPrivate, answer.standIn, answer.roleId, line);
    }
}

Player* ChatServer::PlayerOn(const Link& link) const {
    return m_realm.players.Find([&link](const Player& player) { return player.chat.link.get() == &link; });
}

void ChatServer::OnPacket(Link& link, QoPacket& in) {
    static const Request<ChatServer> kRequests[] = {
        {c2chat::kMessage, &ChatServer::OnMessage},         {c2chat::kChangeChannel, &ChatServer::OnChangeChannel},
        {c2chat::kRegister, &ChatServer::OnRegister},       {c2chat::kGetInfo, &ChatServer::OnGetInfo},
        {c2chat::kReceiveChat, &ChatServer::OnReceiveChat}, {c2chat::kPosition, &ChatServer::OnPosition},
        {c2chat::kNearby, &ChatServer::OnNearby},
    };
    // Forgets the devices of closed links before each request. erase returns the next position,
    // which keeps the walk valid.
    for (auto device = m_devices.begin(); device != m_devices.end();) {
        device = device->first->IsOpen() ? std::next(device) : m_devices.erase(device);
    }
    Dispatch<int16_t>(this, kRequests, link, in);
}

// A registration carries no secret, so the first link keeps the player, and a link never changes its player.
bool ChatServer::OnRegister(Link& link, const SChatRegistration& claim) {
    Player* player = m_realm.players.FindByRole(claim.userId);
    if (!player || player->user->name != claim.name || player->IsInChat() || PlayerOn(link)) return false;
    // The player shares ownership of the link, and PlayerOn later finds him by its address.
    player->chat.link = link.shared_from_this();
    return true;
}

bool ChatServer::OnMessage(Link& link, const SChatLine& said) {
    constexpr uint32_t kAnswerSeconds = 2;
    Player* sender = PlayerOn(link);
    if (!sender || !IsChannel(said.channel)) return false;
    // A line that may not be said is dropped, but the request still counts as handled.
    if (!MaySay(*sender, said)) return true;

    sender->chat.lastSpoke = GetServerTime();
    // A target on another channel is ignored. If it were kept, SendNews would carry the line to
    // that player outside the circle.
    const uint64_t targetId = said.channel == kChatPrivate ? said.targetId : 0;
    Say(said.channel, CircleOf(*sender, said.channel), targetId, SaidBy(*sender->user, said.text));
    if (StandIns::HasId(targetId)) {
        m_answers.push_back({GetServerTime() + kAnswerSeconds, &sender->area, targetId, sender->roleId});
    }
    return true;
}

// The client makes the same check, and tells its player the reason.
bool ChatServer::MaySay(const Player& player, const SChatLine& line) const {
    // the delivery of one line may be faster than that of the previous one by this much
    constexpr uint32_t kTravelSeconds = 1;
    // The circle is 0 for a player without a family or a camp, who therefore can't speak on that
    // channel.
    if (line.text.empty() || line.text.size() > kLongestText || CircleOf(player, line.channel) == 0) return false;
    // CheckBanned returns true for text that may pass.
    if (!IsPlain(line.text) || !m_bannedWords.CheckBanned(line.text)) return false;
    // Only the world channel asks for a level and a pause, though a line on any channel restarts
    // the pause. If the last line came at 100 and the pause is 10, the next is accepted from 109
    // on.
    return line.channel != kChatWorld ||
           (player.user->GetLevel() >= m_openLevel &&
            GetServerTime() + kTravelSeconds >= player.chat.lastSpoke + m_coolDownSeconds);
}

void ChatServer::Say(uint8_t channel, uint64_t circle, uint64_t targetId, const SChatMsgInfo& info) {
    // Ids must rise strictly, because SendNews skips what isn't above the last one. Two lines
    // within second 500 get 500 and 501.
    m_lastId = std::max(m_lastId + 1, GetServerTime());  // newer than what a client knows from before a restart
    std::deque<Line>& lines = m_lines[channel];
    lines.push_back({m_lastId, circle, targetId, info});
    // The oldest line goes, whichever circle it belongs to, so a busy circle can push out the
    // lines of a quiet one.
    if (lines.size() > kKeptLines) lines.pop_front();

    for (Player& player : m_realm.players.All()) {
        if (!player.IsInChat()) continue;
        // Offers the channel to players who have it open or who receive everything. SendNews then
        // leaves out those for whom the line isn't meant.
        if (DeviceOf(*player.chat.link).receiving || player.chat.openChannel == channel) SendNews(player, channel);
    }
}

// Once in each circle, when the first of its players looks in.
void ChatServer::Greet(const Player& player, uint8_t channel) {
    const uint64_t circle = CircleOf(player, channel);
    if ((channel != kChatWorld && channel != kChatFamily) || circle == 0) return;
    if (!m_greeted.emplace(channel, circle).second) return;
    if (channel == kChatWorld) {
        for (const auto& [standIn, text] : WorldGreetings()) {
            const uint64_t roleId = m_realm.standIns.All().at(standIn).id;
            Say(channel, circle, 0, SaidByStandIn(player.area, roleId, text));
        }
    } else if (const FamilyInfo* family = player.user->family.record.get()) {
        const auto isStandIn = [](const FamilyInfo::Member& member) { return StandIns::HasId(member->id); };
        const auto host = std::find_if(family->members.begin(), family->members.end(), isStandIn);
        if (host == family->members.end()) return;
        Say(channel, circle, 0, SaidByStandIn(player.area, (*host)->id, FamilyGreeting()));
    }
}

SChatMsgInfo ChatServer::SaidByStandIn(const Area& area, uint64_t roleId, const char* text) const {
    SChatMsgInfo info;
    info.time = GetServerTime();
    info.text = text;
    // For an unknown id the line keeps its text and time but has no sender.
    if (const RoleSummary* standIn = m_realm.standIns.Find(roleId)) {
        info.senderName = standIn->name;
        info.senderId = standIn->id;
        info.senderLevel = static_cast<int16_t>(standIn->level);
        info.head = standIn->headId;
    }
    const FamilyInfo* family = m_realm.features.Get<Families>().FindOf(area, roleId);
    if (family) info.familyName = family->name;
    return info;
}

void ChatServer::SendNews(Player& player, uint8_t channel) {
    // A reference into the player's record, so what is gathered below counts as sent from then on.
    uint32_t& lastId = player.chat.lastMessageIds[channel];
    SChatBatch batch;
    for (const Line& line : m_lines[channel]) {
        // If role 7 writes privately to role 9, the line has circle 7 and target 9: the first
        // condition lets 7 see it, the second 9.
        const bool meant = line.circle == CircleOf(player, channel) || line.targetId == player.roleId;
        if (line.id <= lastId || !meant) continue;
        // Keeps the newest lines. Of 35 new ones the first 5 are dropped, and since the last id
        // has moved past them they are not sent later.
        if (batch.messages.size() == kLinesInBatch) batch.messages.erase(batch.messages.begin());
        batch.messages.push_back(line.info);
        lastId = line.id;
    }
    if (batch.messages.empty()) return;
    batch.channel = channel;
    batch.lastMessageId = lastId;
    player.chat.link->Answer(Step::kChatMessage, chat2c::kMessages, batch);
}

// The client's last id may be older than lines that are on their way to it, so the newer of the two counts.
bool ChatServer::OnChangeChannel(Link& link, const SChannelChange& change) {
    Player* player = PlayerOn(link);
    if (!player) return false;
    // Set even if the number isn't a channel, which leaves the player with none open.
    player->chat.openChannel = change.channel;
    if (!IsChannel(change.channel)) return true;

    uint32_t& lastId = player->chat.lastMessageIds[change.channel];
    // An id beyond the newest line is ignored, because it would hold back news until the ids had
    // caught up. This has to come before the greeting, whose lines are sent at once, together with
    // any older ones the player lacks.
    if (change.lastMessageId <= m_lastId) lastId = std::max(lastId, change.lastMessageId);
    Greet(*player, change.channel);
    SendNews(*player, change.channel);
    return true;
}

bool ChatServer::OnGetInfo(Link& link) {
    if (!PlayerOn(link)) return false;
    link.Send(chat2c::kInit, GetServerTime());
    return true;
}

bool ChatServer::OnReceiveChat(Link& link, bool isOn) {
    // Kept for the link and not for the player, so it needs no registration.
    DeviceOf(link).receiving = isOn;
    return true;
}

bool ChatServer::OnPosition(Link& link, double latitude, double longitude) {
    // Written as a negation so that NaN, for which each comparison is false, is refused too.
    if (!(std::abs(latitude) <= 90 && std::abs(longitude) <= 180)) return false;
    DeviceOf(link).position.emplace(latitude, longitude);
    return true;
}

// On a single machine everybody is near enough. The stand-ins live around the player who asks.
bool ChatServer::OnNearby(Link& link, uint16_t lowestLevel) {
    const Player* asker = PlayerOn(link);
    if (!asker) return false;

    SNearbyPlayers nearby;
    for (const Player& player : m_realm.players.All()) {
        if (&player == asker || !player.IsInChat() || nearby.size() == kMostNearby) continue;
        const auto& position = DeviceOf(*player.chat.link).position;
        const CGameUser& user = *player.user;
        // A player whose link has not sent a position is left out.
        if (!position || user.GetLevel() < lowestLevel) continue;
        nearby.push_back({player.area.serverId, player.roleId, user.name, user.profile.headId, position->first,
                          position->second, static_cast<int16_t>(user.GetLevel())});
    }
    const auto [latitude, longitude] = DeviceOf(link).position.value_or(std::pair(0.0, 0.0));
    for (const Neighbour& one : NeighboursOf(m_realm.standIns, asker->user->GetLevel(), lowestLevel)) {
        nearby.push_back({asker->area.serverId, one.who->id, one.who->name, one.who->headId, latitude + one.latitude,
                          longitude + one.longitude, static_cast<int16_t>(one.who->level)});
    }
    link.Send(chat2c::kNearby, nearby);
    return true;
}

}  // namespace localserver
