#include "client/boot/login_check.h"

#include "client/core/client_config.h"
#include "client/core/connections.h"
#include "common/protocol/list_server.h"
#include "common/world/wire.h"
#include "engine/services/system_log.h"
#include "qo_lib/util.h"

using engine::SystemLog;
using qo_lib::CA;
using qo_lib::Qo_NetClient;

namespace {

constexpr uint32_t kPauseSeconds = 3;
constexpr uint32_t kAnswerLimitSeconds = 60;

}  // namespace

void CLoginCheck::Start(const platform::SFNativeOnlineUser& user) {
    Cancel();
    m_user = user;
    m_pause.Start(kPauseSeconds);
    m_answerDue.Start(kAnswerLimitSeconds);

    qo_lib::QoIni config;
    if (!LoadCfgUser(config)) {
        SystemLog("load client_user.ini error");
        return Finish({});
    }
    CheckCfgUser(config);
    const SServerAddress server = ReadListServer(config);

    m_connection = OpenConnection(*this);
    if (!m_connection) return Fail("init net failed");
    // OnConnect has already reported an immediate refusal.
    if (!m_connection->Connect(server.host.c_str(), server.port) && m_connection) Fail("connect server failed");
}

void CLoginCheck::Tick() {
    if (m_connection && m_answerDue.IsOver()) Fail("no answer");
}

void CLoginCheck::Cancel() {
    CloseConnection(m_connection);
}

void CLoginCheck::Fail(const char* why) {
    SystemLog("yijie login: %s", why);
    Finish({});
}

void CLoginCheck::Finish(const SResult& result) {
    Cancel();
    m_onResult(result);
}

void CLoginCheck::OnConnect(Qo_NetClient* connection, int error) {
    if (connection != m_connection) return;
    if (error != qo_lib::kConnectReady) return Fail(CA("Connect list server failed %d", error));

    m_pause.Start(kPauseSeconds);
    const uint32_t low = qo_lib::qoRandom();
    const uint32_t high = qo_lib::qoRandom();
    m_seed = static_cast<int32_t>(low | high << 16);

    qo_lib::QoPacket request(qo_lib::QoPacket::kMaxBinaryLength);  // some channels' tokens are long
    WritePacket(request, c2list::kSdkCheck, m_user.sdkId, m_user.channelUserId, m_user.token, m_user.appId, m_seed);
    if (request.IsError() || !connection->SendPacket(request)) Fail("send failed");
}

void CLoginCheck::OnDisconnect(Qo_NetClient* connection, int reason) {
    if (connection == m_connection) Fail(CA("List server disconnected %d", reason));
}

void CLoginCheck::OnReceive(Qo_NetClient* connection, qo_lib::QoPacket& packet) {
    if (connection == m_connection) Finish(ReadAnswer(packet));
}

CLoginCheck::SResult CLoginCheck::ReadAnswer(qo_lib::QoPacket& packet) const {
    uint8_t command = 0;
    int32_t seed = 0;
    uint8_t result = 0;
    packet << command << seed << result;
    if (packet.IsError() || command != list2c::kSdkCheck) return {};
    if (seed != m_seed) {
        SystemLog("yijie login: seed error");
        return {};
    }
    if (result != 0) {
        SystemLog("yijie login: ret %d", result);
        return {EOutcome::kRefused, {}, {}};
    }
    SResult confirmed{EOutcome::kConfirmed, {}, {}};
    packet << confirmed.account << confirmed.token;
    return packet.IsError() ? SResult{} : confirmed;
}
