/*
 * Turns the SDK's callbacks into login states and has each login confirmed by the list server. A
 * successful SDK login makes a check due, Tick starts it, and OnChecked either confirms the login,
 * fails it or makes the next check due. Too many attempts, or a logout, lead to kLoginGivenUp,
 * from which StartOver requests a restart and clears the account. The role reports and the address
 * encoding at the end stand apart from this.
 */
#include "client/boot/plugins_android.h"

#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include <string_view>

#include "client/core/client_config.h"
#include "client/core/server_areas.h"
#include "common/data/language.h"
#include "common/model/user/user.h"
#include "common/world/events.h"
#include "common/world/game_host.h"
#include "engine/host/app.h"
#include "engine/services/system_log.h"
#include "qo_lib/ini.h"
#include "qo_lib/util.h"

using engine::SystemLog;
using Sdk = platform::SFGameNativeInterface;

namespace {

constexpr int kGiveUpAtAttempt = 30;

constexpr struct {
    int kind;
    const char* name;
} kRoleReports[] = {{kRoleEntered, "enterSever"}, {kRoleCreated, "createrole"}, {kRoleLevelUp, "levelup"}};

std::string RoleJson(const CGameUser& user) {
    rapidjson::StringBuffer buffer;
    rapidjson::Writer<rapidjson::StringBuffer> json(buffer);
    const auto text = [&](const char* key, const std::string& value) { json.Key(key) && json.String(value.c_str()); };
    const auto number = [&](const char* key, int value) { json.Key(key) && json.Int(value); };

    json.StartObject();
    text("roleId", std::to_string(user.GetDbId()));
    text("roleName", user.name);
    number("roleLevel", user.GetLevel());
    number("zoneId", GetCurServerId());
    text("zoneName", FormatText(LanStringFind("SHOW_AREA_INFO"), GetCurServerId()) + " " + GetCurServerName());
    number("balance", user.data.money);
    number("vip", user.GetVipLevel());
    // The channel needs these three values, but the game doesn't know them.
    text("partyName", "无帮派");
    text("roleCTime", "21322222");
    text("roleLevelMTime", "54456556");
    json.EndObject();
    return buffer.GetString();
}

// Neither the user's id nor the token may be logged.
void LogCheckAddress(const platform::SFNativeOnlineUser& user) {
    qo_lib::QoIni config;
    LoadCfgUser(config);
    SystemLog("%s?app=%s&sdk=%s", config["AnySDK"]["checkUrl"].value.c_str(), URLEncode(user.appId).c_str(),
              URLEncode(user.sdkId).c_str());
}

}  // namespace

CPluginsMgrAndroid::~CPluginsMgrAndroid() {
    if (!m_initialised) return;
    // The SDK has been given pointers to this object and must not call them after its end.
    Sdk::setInitCallback(nullptr);
    Sdk::setLoginCallback(nullptr);
    Sdk::setExitCallback(nullptr);
}

bool CPluginsMgrAndroid::InitPlugins() {
    if (m_initialised) return true;
    SystemLog("InitPlugins begin");
    Sdk::setInitCallback(this);
    Sdk::setLoginCallback(this);
    Sdk::setExitCallback(this);
    m_initialised = true;
    SystemLog("InitPlugins end");
    return true;
}

void CPluginsMgrAndroid::Login() {
    Sdk::login("login");
}

void CPluginsMgrAndroid::Logout() {
    Sdk::logout("logout");
}

void CPluginsMgrAndroid::ShowExitBox() {
    Sdk::exit();
}

void CPluginsMgrAndroid::Tick() {
    // Handled one Tick after the state was set, which gives the launcher time to see it and show
    // its message before the restart.
    if (m_state == kLoginGivenUp) return StartOver();
    // A silent server makes this call end the check and set kLoginCheckDue. If the pause has run
    // out by then, the next line starts another check in the same Tick.
    m_check.Tick();
    if (m_state == kLoginCheckDue && !m_check.IsTooSoon()) StartCheck();
}

void CPluginsMgrAndroid::StartCheck() {
    // Counts before it compares: attempts 1 to 29 ask the server, and the 30th gives up without
    // asking. Only a confirmation or StartOver sets the count back, so a refusal in between does
    // not.
    if (++m_attempts >= kGiveUpAtAttempt) {
        SystemLog("yijie login: m_connectCount error");
        m_state = kLoginGivenUp;
        return;
    }
    // Must precede Start, which may report its result during the call; set afterwards, it would
    // overwrite the state from OnChecked, and no further check would begin.
    m_state = kLoginChecking;
    m_check.Start(m_user);
}

void CPluginsMgrAndroid::OnChecked(const CLoginCheck::SResult& result) {
    using EOutcome = CLoginCheck::EOutcome;
    if (result.outcome != EOutcome::kConfirmed) {
        // A refusal is final for this login, while a missing answer is worth another question.
        m_state = result.outcome == EOutcome::kRefused ? kLoginFailed : kLoginCheckDue;
        return;
    }
    m_state = kLoginConfirmed;
    m_confirmed = true;
    m_attempts = 0;
    m_account = result.account;
    m_gameToken = result.token;
}

void CPluginsMgrAndroid::StartOver() {
    // Only posts the restart, so the lines below still run on a living object. The state they
    // leave, kLoginSdkReady, makes the next launcher log in again.
    RequestRestart();
    m_state = kLoginSdkReady;
    m_confirmed = false;
    m_attempts = 0;
    m_account.clear();
    m_gameToken.clear();
}

// A check that is still running is for a login that no longer counts. A logout must not be lost when other messages
// follow it.
void CPluginsMgrAndroid::HearFromSdk(ELoginState state) {
    m_check.Cancel();
    // If onLogout has set kLoginGivenUp and onLoginSuccess arrives before the next Tick, the
    // restart is still requested and the old account cleared here; only then does the state become
    // kLoginCheckDue.
    if (m_state == kLoginGivenUp) StartOver();
    m_state = state;
}

void CPluginsMgrAndroid::onResponse(const std::string&, const std::string&) {
    HearFromSdk(kLoginSdkReady);
}

void CPluginsMgrAndroid::onLoginSuccess(const platform::SFNativeOnlineUser& user, const std::string&) {
    m_user = user;
    HearFromSdk(kLoginCheckDue);
    LogCheckAddress(user);
}

void CPluginsMgrAndroid::onLoginFailed(const std::string&, const std::string&) {
    HearFromSdk(kLoginFailed);
}

void CPluginsMgrAndroid::onLogout(const std::string&) {
    // The new login is asked for at once, and the state set next makes the following Tick restart
    // the client.
    Login();
    HearFromSdk(kLoginGivenUp);
}

void CPluginsMgrAndroid::onSDKExit(bool confirmed) {
    if (confirmed) return onNoExiterProvide();
    Broadcast(CEV_STAYS_IN_GAME);
}

// The host ends the process when the engine has quit.
void CPluginsMgrAndroid::onNoExiterProvide() {
    engine::Quit();
    Sdk::onDestroy();
}

// Does nothing without a user. A kind that is not in the table sends no named report, but the role
// data still goes out.
void CPluginsMgrAndroid::SubmitLoginGameRole(int kind) {
    const CGameUser* user = GetUser();
    if (!user) return;
    for (const auto& report : kRoleReports) {
        if (report.kind == kind) Sdk::setData(report.name, RoleJson(*user));
    }
    Sdk::setRoleData(std::to_string(user->GetDbId()), user->name, std::to_string(user->GetLevel()),
                     std::to_string(GetCurServerId()), GetCurServerName());
}

std::string URLEncode(const std::string& text) {
    constexpr std::string_view kPlain = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789_.-";
    constexpr std::string_view kSpaces = " \t\n\v\f\r";
    std::string encoded;
    for (const char byte : text) {
        if (kPlain.find(byte) != kPlain.npos) {
            encoded += byte;
        } else {
            // Any white space becomes %20, so "a\tb" gives "a%20b". The cast keeps bytes above
            // 0x7F from turning negative: the UTF-8 bytes C3 A9 give "%C3%A9", not
            // "%FFFFFFC3%FFFFFFA9".
            encoded += qo_lib::CA("%%%02X", kSpaces.find(byte) != kSpaces.npos ? ' ' : static_cast<uint8_t>(byte));
        }
    }
    return encoded;
}
