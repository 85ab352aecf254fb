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
    static const Request<ListServer> kRequests[] = {
        {c2list::kAreas, &ListServer::OnAreas},
        {c2list::kRecharge, &ListServer::OnRecharge},
        {c2list::kSdkCheck, &ListServer::OnSdkCheck},
    };
    if (!Dispatch<uint8_t>(this, kRequests, link, in)) link.Close();
}

bool ListServer::OnAreas(Link& link, const SAreaRequest& request) {
    SAreaList list{{}, kHost, m_realm.Get(Server::kLogin).GetPort()};
    for (const Area& area : kAreas) {
        if (area.listedAs == area.serverId) list.areas.push_back(Describe(area, m_realm));
    }
    const SAreaAnswer answer{request.tableVersion, kAreaTableVersion, kAreaTable, list};
    link.Answer(Step::kAreaList, list2c::kAreas, answer);
    return true;
}

// No channel has offers of its own here.
bool ListServer::OnRecharge(Link& link, const std::string& /*channelId*/) {
    link.Send(list2c::kRecharge, std::vector<int32_t>());
    return true;
}

// On a single machine there is no channel that could check the token, so every user name is accepted.
bool ListServer::OnSdkCheck(Link& link, const std::string& sdkId, const std::string& userId,
                            const std::string& /*sdkToken*/, const std::string& /*appId*/, int32_t seed) {
    if (const auto refusal = m_realm.faults.TakeRefusal(Step::kSdkCheck); refusal || userId.empty()) {
        link.Send(list2c::kSdkCheck, seed, Result<uint8_t, SChannelLogin>{refusal.value_or(kUnknownUser)});
        return true;
    }
    const std::string account = ChannelAccountName(sdkId, userId);
    link.Answer(Step::kSdkCheck, list2c::kSdkCheck, seed,
                Result<uint8_t, SChannelLogin>{0, {account, m_realm.ChannelToken(account)}});
    return true;
}

}  // namespace localserver
