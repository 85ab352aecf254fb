#include "localserver/list_server.h"

#include "localserver/areas.h"
#include "localserver/store/secrets.h"

namespace localserver {
namespace {

constexpr uint8_t kUnknownUser = 1;

// No player can register such a name, and nothing that came over the wire stands in it.
std::string ChannelAccountName(const std::string& sdkId, const std::string& userId) {
    return "sdk-" + Sha256Hex(sdkId + '\0' + userId).substr(0, 24);
}

SListedArea Describe(const Area& area, const Realm& realm) {
    SListedArea listed;
    listed.open = realm.Get(area.home).IsListening();
    listed.area.serverId = area.serverId;
    listed.area.name = area.name;
    listed.area.host = kHost;
    listed.area.port = realm.Get(Server::kLogin).GetPort();
    listed.area.state = area.state;
    for (const Area& merged : kAreas) {
        if (&merged == &area || merged.listedAs != area.serverId) continue;
        listed.area.subServerIds.push_back(merged.serverId);
        listed.area.subServerNames.push_back(merged.name);
    }
    return listed;
}

}  // namespace

void ListServer::OnPacket(Link& link, QoPacket& in) {
    static constexpr Request<ListServer> kRequests[] = {
        {c2list::kAreas, &ListServer::OnAreas},
        {c2list::kRecharge, &ListServer::OnRecharge},
        {c2list::kSdkCheck, &ListServer::OnSdkCheck},
    };
    if (!Dispatch<uint8_t>(this, kRequests, link, in)) link.Close();
}

bool ListServer::OnAreas(Link& link, QoPacket& in) {
    SAreaRequest request;
    if ((in << request).IsError()) return false;

    SAreaList list{{}, kHost, m_realm.Get(Server::kLogin).GetPort()};
    for (const Area& area : kAreas) {
        if (area.listedAs == area.serverId) list.areas.push_back(Describe(area, m_realm));
    }
    QoPacket answer = Message(list2c::kAreas, kAreaTableVersion);
    if (request.tableVersion != kAreaTableVersion) answer.WriteString(kAreaTable);
    link.Answer(Step::kAreaList, answer << list);
    return true;
}

// No channel has offers of its own here.
bool ListServer::OnRecharge(Link& link, QoPacket& in) {
    std::string channelId;
    if ((in << channelId).IsError()) return false;
    link.Send(Message(list2c::kRecharge, std::vector<int32_t>()));
    return true;
}

// On a single machine there is no channel that could check the token, so every user name is accepted.
bool ListServer::OnSdkCheck(Link& link, QoPacket& in) {
    std::string sdkId, userId, sdkToken, appId;
    int32_t seed = 0;
    if ((in << sdkId << userId << sdkToken << appId << seed).IsError()) return false;

    if (const auto refusal = m_realm.faults.TakeRefusal(Step::kSdkCheck); refusal || userId.empty()) {
        link.Send(Message(list2c::kSdkCheck, seed, refusal.value_or(kUnknownUser)));
        return true;
    }
    const std::string account = ChannelAccountName(sdkId, userId);
    link.Answer(Step::kSdkCheck, Message(list2c::kSdkCheck, seed, uint8_t{0}, account, m_realm.ChannelToken(account)));
    return true;
}

}  // namespace localserver
