/*
 * Asks the list server one question over a connection of its own. Start opens the connection,
 * OnConnect sends the user's data with a random seed, and OnReceive accepts a single message as
 * the answer. Success, refusal and failure all end in Finish, which reports to the owner; Cancel
 * alone ends a check without a report.
 */
#include "client/boot/login_check.h"

#include "client/core/client_config.h"
#include "client/core/connections.h"
#include "common/world/cmd_channel.h"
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
    // Started here for attempts that fail before they connect; OnConnect starts it again, so that
    // it then counts from the request.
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
    // Closing comes first: the receiver of the result may start another check, whose connection
    // would otherwise be closed here.
    Cancel();
    m_onResult(result);
}

void CLoginCheck::OnConnect(Qo_NetClient* connection, int error) {
    // A connection that has been replaced or cancelled no longer has a say.
    if (connection != m_connection) return;
    if (error != qo_lib::kConnectReady) return Fail(CA("Connect list server failed %d", error));

    m_pause.Start(kPauseSeconds);
    const uint32_t low = qo_lib::qoRandom();
    const uint32_t high = qo_lib::qoRandom();
    // With 0x1234 and 0x5678 the seed is 0x56781234.
    m_seed = static_cast<int32_t>(low | high << 16);

    qo_lib::QoPacket request(qo_lib::QoPacket::kMaxBinaryLength);  // some channels' tokens are long
    WriteMessage(request, c2list::kSdkCheck, m_user.sdkId, m_user.channelUserId, m_user.token, m_user.appId, m_seed);
    if (request.IsError() || !connection->SendPacket(request)) Fail("send failed");
}

void CLoginCheck::OnDisconnect(Qo_NetClient* connection, int reason) {
    if (connection == m_connection) Fail(CA("List server disconnected %d", reason));
}

void CLoginCheck::OnReceive(Qo_NetClient* connection, qo_lib::QoPacket& packet) {
    static const Command<CLoginCheck> kAnswer(list2c::kSdkCheck, &CLoginCheck::ReadAnswer, "list2c_sdk_check");
    if (connection != m_connection) return;
    uint8_t id = 0;
    packet << id;
    // Another message or an unreadable answer counts as no answer, not as a refusal, so the
    // manager will ask again.
    if (id != kAnswer.id || kAnswer.handler(*this, packet) != kHandled) Finish({});
}

void CLoginCheck::ReadAnswer(int32_t seed, const Result<uint8_t, SChannelLogin>& login) {
    // An answer with another seed belongs to another question and decides nothing about this user.
    if (seed != m_seed) {
        SystemLog("yijie login: seed error");
        return Finish({});
    }
    if (login.code != 0) {
        SystemLog("yijie login: ret %d", login.code);
        return Finish({EOutcome::kRefused, {}, {}});
    }
    Finish({EOutcome::kConfirmed, login.value.account, login.value.token});
}
