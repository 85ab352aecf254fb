/*
 * Runs logins and registrations, one attempt at a time, and fetches the server list beside them. A
 * Do call stores the attempt and connects, the connected event sends the request, and then an
 * answer, a lost connection or the deadline checked in Tick settles it. m_attempt ties these steps
 * together: the connected, failed and disconnected events do nothing without it. EnterStage must
 * come before Tick, since it creates the gate list that Tick polls and the scene that is told the
 * results.
 */
#include "client/stages/start/start_stage.h"

#include "client/core/client_events.h"
#include "client/core/game_client.h"
#include "client/core/plugins.h"
#include "client/core/server_areas.h"
#include "client/scene/hub/play_scene.h"
#include "client/stages/role/role_stage.h"
#include "client/stages/start/gate_list.h"
#include "client/stages/start/start_scene.h"
#include "client/ui/framework/loading_mask.h"
#include "client/ui/framework/tip_box.h"
#include "common/data/language.h"
#include "common/world/events.h"
#include "qo_lib/digest.h"

using qo_lib::QoPacket;

QO_DEFINE_CLASS(CGameStageStart, CGameStage, 0)

namespace {

constexpr uint32_t kAreasSeconds = 15;
constexpr int kBarredBoxZ = 1000;
constexpr int kRefusalLine = 451;  // people who read the logs recognise the message by this number

// ELR_BARRED has no entry, because Refuse gives it a box of its own with the reason and the end of
// the ban. A number that is missing here is put into the general refusal text by OddRefusalText.
const std::pair<ELoginResult, const char*> kResultKeys[] = {
    {ELR_SERIAL_INEXISTENT, "ELR_SERIAL_INEXISTENT"},       {ELR_SERIAL_WRONG, "ELR_SERIAL_WRONG"},
    {ELR_USER_NAME_INEXISTENT, "ELR_USER_NAME_INEXISTENT"}, {ELR_USER_PASSWORD_WRONG, "ELR_USER_PASSWORD_WRONG"},
    {ELR_USER_NAME_ERROR, "ELR_USER_NAME_ERROR"},           {ELR_USER_NAME_EXIST, "ELR_USER_NAME_EXIST"},
};

bool UsesOwnAccounts() {
    return !PluginsMgr()->IsPluginsLogin() && PluginsMgr()->IsSelfAccountLogin();
}

std::string OddRefusalText(uint8_t result) {
    return FormatText(LanStringFind("MSG_LOGIN_REFUSED"), result);
}

}  // namespace

const char* LoginResultKey(uint8_t result) {
    for (const auto& [known, key] : kResultKeys) {
        if (known == result) return key;
    }
    return nullptr;
}

CGameStageStart::CGameStageStart() = default;
CGameStageStart::~CGameStageStart() = default;

CGameStageStart* CGameStageStart::Current() {
    return App() ? dynamic_cast<CGameStageStart*>(App()->GetCurStage()) : nullptr;
}

CGameStartScene& CGameStageStart::Scene() const {
    // The cast is unchecked, so this needs the scene that EnterStage ran and that LeaveStage has
    // not yet given up.
    return static_cast<CGameStartScene&>(*GetScene());
}

bool CGameStageStart::Init(const qo_lib::QoIni&) {
    static const Command<CGameStageStart> kCommands[] = {
        {l2c::kLoginRet, &CGameStageStart::RC_LoginRet, "l2c_login_ret"},
        {l2c::kRegisterRet, &CGameStageStart::RC_RegisterRet, "l2c_register_ret"},
    };
    RegisterCmd(this, kCommands);
    Listen(CEV_CONNECTSERVER_OK, this, &CGameStageStart::Event_Connected);
    Listen(CEV_CONNECTSERVER_FAILED, this, &CGameStageStart::Event_ConnectFailed);
    Listen(CEV_DISCONNECT_SERVER, this, &CGameStageStart::Event_Disconnected);
    Listen(CEV_SYS_CLOSE_REASON, this, &CGameStageStart::Event_CloseReason);
    return true;
}

void CGameStageStart::EnterStage() {
    const SServerAddress& listServer = App()->Config().listServer;
    m_gateList = std::make_unique<CGetGateList>(listServer.host, listServer.port);
    m_seenToken = ServerAreas().token;
    RunScene(engine::create<CGameStartScene>());
    App()->Preloads().ReadHub(CGamePlayScene::ReadAhead);
}

void CGameStageStart::LeaveStage() {
    // Comes first, because it lifts the mask from the scene that ForgetScene gives up below. It
    // also clears an accepted attempt, which Accept leaves in place.
    EndAttempt();
    // A quick login keeps its secret, a serial that DoConnectFast sends again.
    if (UsesOwnAccounts()) savedLogin.secret.clear();
    m_gateList.reset();
    m_areasDue.Stop();
    m_areasAsked = false;
    ForgetScene();
}

void CGameStageStart::Tick(uint32_t) {
    TickAreas();
    if (m_answerDue.IsOver()) {
        AbortAttempt();
        TellTimeout();
    }
}

void CGameStageStart::TickAreas() {
    m_gateList->Poll();
    // A list that comes in the same tick as the deadline still counts as an answer. After the
    // deadline m_areasAsked stays true, so a late list is passed to the scene as well.
    if (m_areasAsked && HasNewAreas()) {
        m_areasAsked = false;
        m_areasDue.Stop();
        Scene().OnAreasAnswered(true);
    } else if (m_areasDue.IsOver()) {
        m_areasDue.Stop();
        Scene().OnAreasAnswered(false);
        TellTimeout();
    }
}

void CGameStageStart::TellTimeout() {
    std::string text;
    App()->Config().user.GetEntry("network", "msgtimeout", &text);
    if (!text.empty()) AddOutGame(GetScene(), text.c_str());
}

void CGameStageStart::RequestAreas(std::optional<uint16_t> areaGroup) {
    if (!m_gateList) return;
    m_gateList->Start(areaGroup);
    m_seenToken = ServerAreas().token;
    m_areasAsked = true;
    m_areasDue.Start(kAreasSeconds);
}

bool CGameStageStart::HasNewAreas() const {
    // With token 4 noted by the request, token 5 means a new list, while 4 is still the old one.
    return ServerAreas().token > m_seenToken;
}

std::string CGameStageStart::GetServerName(int16_t serverId) {
    const SAreaInfo* server = ServerAreas().Find(serverId);
    return server ? server->name : "";
}

bool CGameStageStart::DoConnectFast(const std::string& host, int port, int16_t serverId) {
    // An SDK login needs a confirmed user. WriteRequest then takes the identity from the plugins
    // and leaves savedLogin aside.
    if (PluginsMgr()->IsPluginsLogin() && PluginsMgr()->GetLoginState() != kLoginConfirmed) return false;
    return BeginAttempt(host, port, {serverId, savedLogin});
}

bool CGameStageStart::DoConnect(const std::string& host, int port, int16_t serverId, const std::string& account,
                                const std::string& password) {
    return PluginsMgr()->IsSelfAccountLogin() && BeginAttempt(host, port, {serverId, {account, password}});
}

bool CGameStageStart::DoRegister(const std::string& host, int port, const std::string& account,
                                 const std::string& password, SRegistration::Purpose purpose) {
    // Server 0 marks a registration: for own accounts WriteRequest turns an attempt with 0 into
    // one, and an attempt with another id, such as 7, into a login.
    return PluginsMgr()->IsSelfAccountLogin() && BeginAttempt(host, port, {0, {account, password}, purpose});
}

bool CGameStageStart::BeginAttempt(const std::string& host, int port, SAttempt attempt) {
    if (!IsCurrent()) return false;
    // Replaces an attempt that still runs. Its result and deadline are dropped too, so neither is
    // taken for the new one's; the deadline starts again once the request is sent.
    m_attempt = std::move(attempt);
    m_lastResult.reset();
    m_answerDue.Stop();
    AddLoadingAction(GetScene());
    App()->Link().address = {host, static_cast<uint16_t>(port)};
    App()->ConnectServer();
    return true;
}

void CGameStageStart::EndAttempt() {
    m_attempt.reset();
    m_answerDue.Stop();
    CloseLoadingAction(GetScene());
}

void CGameStageStart::AbortAttempt() {
    // The attempt must be gone before the connection is closed, or Event_Disconnected could take
    // this disconnect for a lost connection and show a second message.
    EndAttempt();
    App()->DisconnectServer();
    // True when the server gave a refusal with a text of its own, ELR_BARRED included. A timeout
    // leaves m_lastResult empty and gives false, as does a number without a key.
    Scene().OnLoginFailed(m_lastResult && (m_lastResult == ELR_BARRED || LoginResultKey(*m_lastResult)));
}

void CGameStageStart::Fail(const std::string& why) {
    AbortAttempt();
    ShowBox(GetScene(), why);
}

QoPacket& CGameStageStart::WriteRequest() const {
    const CPluginsMgr& plugins = *PluginsMgr();
    const SServerChoice server{m_attempt->serverId, GetCurServerId()};
    const auto& [account, secret] = m_attempt->login;
    if (plugins.IsPluginsLogin()) {
        return ToServer(c2l::kSdkLogin,
                        SSdkLogin{plugins.GetSeed(), plugins.GetChannelId(), plugins.GetUserId(), server});
    }
    if (!plugins.IsSelfAccountLogin()) return ToServer(c2l::kQuickLogin, SQuickLogin{0, account, secret, server});

    const std::string digest = qo_lib::MD5Hash(secret).GetMD5_32();
    if (server.serverId != 0) return ToServer(c2l::kAccountLogin, SAccountLogin{account, digest, server});
    return ToServer(c2l::kRegister, SRegistration{account, digest, m_attempt->purpose});
}

void CGameStageStart::Event_Connected() {
    if (!m_attempt) return;
    App()->SendPacket(WriteRequest());
    m_answerDue.Start(GetOutTime());
}

void CGameStageStart::Event_ConnectFailed() {
    if (m_attempt) Fail(LanStringFind("MSG_LOGIN_CONNECT_FAILED"));
}

void CGameStageStart::Event_Disconnected() {
    if (m_attempt) Fail(LanStringFind("MSG_LOGIN_CONNECTION_LOST"));
}

void CGameStageStart::Event_CloseReason() {
    // Unlike the events above, this needs no running attempt. Fail clears the attempt, so a
    // disconnect that follows adds no second box.
    if (IsCurrent()) Fail(LanStringFind("msg_sys_noopen"));
}

void CGameStageStart::RC_LoginRet(const SLoginAnswer& answer) {
    // Stored before the branch, since Refuse leads to AbortAttempt, which reads it.
    m_lastResult = answer.result;
    if (answer.result == ELR_OK) {
        Accept(answer);
    } else {
        Refuse(answer);
    }
}

void CGameStageStart::Accept(const SLoginAnswer& answer) {
    if (answer.serverId != 0) App()->login.serverName = GetServerName(answer.serverId);
    // Needs the scene, so it has to come before the change of stage at the end.
    if (m_attempt && UsesOwnAccounts()) Scene().SetSerialName(m_attempt->login);
    if (answer.kind == SLoginAnswer::kWithSerial) {
        savedLogin = {answer.account, answer.serial};
        PluginsMgr()->SetAlias(answer.alias);
    } else if (answer.kind == SLoginAnswer::kWithAccount) {
        savedLogin.account = answer.account;
        PluginsMgr()->SetAlias(answer.account);
    }
    App()->SetCurStage(kRoleStage);
}

void CGameStageStart::Refuse(const SLoginAnswer& answer) {
    qo_lib::qoLog().Error("not get l2c_login_ret byRet = %d on line %d", answer.result, kRefusalLine);
    if (answer.result != ELR_BARRED) {
        const char* key = LoginResultKey(answer.result);
        return Fail(key ? LanStringFind(key) : OddRefusalText(answer.result));
    }
    AbortAttempt();
    const std::string until = qo_lib::QoTime::SecondString(answer.barredUntil);
    CGameTipBox& box = *GetScene()->Add(CGameTipBox::CreateTipBox(true), kBarredBoxZ);
    box.OpenTip(answer.barReason + "\n" + LanStringFind("CAN_NOT_LOGIN_TIME") + until);
}

void CGameStageStart::RC_RegisterRet(uint8_t result) {
    m_lastResult = result;
    if (result == ELR_OK && m_attempt) {
        // Copied before EndAttempt clears the attempt.
        savedLogin = m_attempt->login;
        Scene().SetUserInfo(savedLogin);
    }
    // The connection is closed after a success too, so the login that follows has to connect anew.
    EndAttempt();
    App()->DisconnectServer();
    // The box with the number is the fallback for a result that the scene does not show by itself.
    if (result != ELR_OK && !Scene().ShowError(result)) ShowBox(GetScene(), OddRefusalText(result));
}
