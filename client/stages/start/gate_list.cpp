/*
 * Fetches the server list in steps that Poll drives. Without a connection, and with no pause
 * ahead, it dials; OnConnect sends the requests, and OnReceive passes each answer by its leading
 * id byte to ReadAreas or ReadRecharge. Failures close the connection and leave the next attempt
 * to a later Poll. A list that was taken over fills ServerAreas() and stops the polling until the
 * next Start.
 */
#include "client/stages/start/gate_list.h"

#include <algorithm>
#include <utility>

#include "client/core/connections.h"
#include "client/core/plugins.h"
#include "client/core/server_areas.h"
#include "engine/services/system_log.h"

using engine::SystemLog;
using qo_lib::Qo_NetClient;
using qo_lib::QoPacket;

namespace {

// The long pause follows an error or a lost connection, the short one a dial that was not
// accepted.
constexpr uint32_t kPauseSeconds = 20;
constexpr uint32_t kRedialSeconds = 1;
constexpr uint32_t kAnswerSeconds = 60;
constexpr int kRequestSize = 1024;

// Every listed server and each of its sub-servers as an entry of its own.
std::vector<SAreaInfo> Expand(std::vector<SListedArea>& listed) {
    std::vector<SAreaInfo> servers;
    for (auto& [open, area] : listed) {
        if (!open) area.state = SAreaInfo::kClosed;
        if (area.state == 0) area.state = SAreaInfo::kNew;
        // Sub-servers are copied from this entry below and replace only serverId and name, so
        // areaId still tells which listed server they belong to. Server 5 with the sub-servers 7
        // and 8 gives 8, 7 and 5 after sorting, all with areaId 5.
        area.areaId = area.serverId;
        servers.push_back(area);
    }
    for (auto& [open, area] : listed) {
        // Each copy would carry the two lists again.
        const std::vector<int32_t> ids = std::exchange(area.subServerIds, {});
        const std::vector<std::string> names = std::exchange(area.subServerNames, {});
        for (size_t i = 0; i < ids.size(); ++i) {
            SAreaInfo& server = servers.emplace_back(area);
            server.serverId = static_cast<int16_t>(ids[i]);
            // The two lists may differ in length; an id without a name is still listed.
            server.name = i < names.size() ? names[i] : "";
        }
    }
    // Highest id first. Being stable, the sort keeps a listed server ahead of a sub-server with
    // the same id.
    std::stable_sort(servers.begin(), servers.end(), [](auto& a, auto& b) { return a.serverId > b.serverId; });
    return servers;
}

}  // namespace

CGetGateList::CGetGateList(std::string host, int port) : m_host(std::move(host)), m_port(port) {
    static const Command<CGetGateList> kAnswers[] = {
        {list2c::kAreas, &CGetGateList::ReadAreas, "list2c_areas"},
        {list2c::kRecharge, &CGetGateList::ReadRecharge, "list2c_recharge"},
    };
    m_answers.AddCmds(this, kAnswers);
}

CGetGateList::~CGetGateList() {
    CloseConnection(m_connection);
}

// Only marks the request as wanted; the next Poll dials, without waiting for a pause left by an
// earlier failure.
void CGetGateList::Start(std::optional<uint16_t> areaGroup) {
    CloseConnection(m_connection);  // a running request may be for another group
    m_areaGroup = areaGroup.value_or(m_areaGroup);
    m_pause.Stop();
    m_stopped = false;
}

void CGetGateList::Stop() {
    CloseConnection(m_connection);
    m_stopped = true;
}

void CGetGateList::Poll() {
    if (m_stopped) return;
    if (m_connection) {
        if (m_answer.IsOver()) OnTimeout();
    } else if (!m_pause.IsAhead()) {
        Connect();
    }
}

void CGetGateList::Connect() {
    m_connection = OpenConnection(*this);
    if (!m_connection) return OnError("init net failed");
    if (!m_connection->Connect(m_host.c_str(), m_port)) return OnError("connect server failed");
    // Covers the dialling only. OnConnect starts the deadline afresh, so the answer has its own 60
    // seconds.
    m_answer.Start(kAnswerSeconds);
}

// Sets no pause, unlike OnError, so the next Poll dials again at once.
void CGetGateList::OnTimeout() {
    SystemLog("OnTimeOut");
    CloseConnection(m_connection);
}

void CGetGateList::OnError(const char* text) {
    SystemLog("OnError : %s", text);
    CloseConnection(m_connection);
    m_lastError = text;
    m_pause.Start(kPauseSeconds);
}

void CGetGateList::OnConnect(Qo_NetClient* connection, int code) {
    // A connection that has been given up may still report; its events must not touch the current
    // attempt.
    if (connection != m_connection) return;
    if (code != qo_lib::kConnectReady) {
        SystemLog("Connect list server failed %d", code);
        m_pause.Start(kRedialSeconds);
        return CloseConnection(m_connection);
    }
    SystemLog("Connect list server succeeded");
    m_answer.Start(kAnswerSeconds);

    const auto ask = [connection](const auto& message, const auto& given) {
        QoPacket out(kRequestSize);
        connection->SendPacket(WriteMessage(out, message, given));
    };
    // Asked for ahead of the list, because the arrival of the list closes the connection. Once
    // received, it is not requested again by this object.
    if (!m_hasRecharge) ask(c2list::kRecharge, std::string(PluginsMgr()->GetChannelId()));
    ask(c2list::kAreas, SAreaRequest{GetServerRecord(), m_areaGroup, ServerAreas().groupsVersion});
}

void CGetGateList::OnDisconnect(Qo_NetClient* connection, int) {
    SystemLog("List server disconnected\n");
    if (connection != m_connection) return;
    CloseConnection(m_connection);
    m_pause.Start(kPauseSeconds);
}

void CGetGateList::OnReceive(Qo_NetClient* connection, QoPacket& in) {
    if (connection != m_connection) return;
    uint8_t id = 0;
    in << id;
    if (!m_answers.RecvCmd(id, in)) OnError("packet error");
}

void CGetGateList::ReadAreas(SSentAreas&& told) {
    SServerAreas& areas = ServerAreas();
    SAreaAnswer answer;
    // The same version that OnConnect sent along; it has to be in place before Read.
    answer.knownVersion = areas.groupsVersion;
    if (!told.Read(answer)) return;
    // The group table is only loaded when its version has changed. The new version is stored after
    // loading has succeeded, so a table that fails to load is requested again under the old one.
    if (answer.version != areas.groupsVersion && !LoadAreaInfo("+" + answer.groups)) {
        SystemLog("OnReceive::LoadAreaTable error");
        return OnError("packet error");
    }
    areas.groupsVersion = answer.version;
    areas.list = Expand(answer.list.areas);
    areas.loginHost = answer.list.loginHost;
    areas.loginPort = answer.list.loginPort;
    // Goes up only when a list has been taken over, not for a failed attempt.
    ++areas.token;
    Stop();
}

void CGetGateList::ReadRecharge(std::vector<int32_t> offers) {
    ServerAreas().channelRecharge = std::move(offers);
    m_hasRecharge = true;
}
