#include "platform/sdk/channel_stand_in.h"

#include <random>

#include "engine/base/lasting.h"
#include "engine/services/mailbox.h"
#include "engine/services/secrets.h"
#include "qo_lib/util.h"

namespace platform {
namespace {

struct Callbacks {
    SFNativeOnlineInitCallback* init = nullptr;
    SFNativeOnlineLoginCallback* login = nullptr;
    SFNativeOnlineExitCallback* exit = nullptr;
} g_callbacks;

engine::Mailbox& Answers() {
    struct Box {
        engine::Mailbox mailbox{false};
    };
    return engine::Lasting<Box>().mailbox;
}

// Random, and kept from the first login on. It opens the player's account, so it is stored as a secret.
std::string InstallationId() {
    constexpr char kName[] = "channel user";
    if (const auto id = engine::Secret(kName)) return *id;
    std::random_device random("/dev/urandom");
    std::string id = "guest";
    for (int i = 0; i < 4; ++i) id += qo_lib::CA("%08x", random());
    engine::SetSecret(kName, id);
    return id;
}

void AnswerInit() {
    if (g_callbacks.init) g_callbacks.init->onResponse("success", "ready");
}

void AnswerLogin(const std::string& custom) {
    if (!g_callbacks.login) return;
    if (Channel().loginsToFail > 0) {
        --Channel().loginsToFail;
        return g_callbacks.login->onLoginFailed("refused", custom);
    }
    if (Channel().user.channelUserId.empty()) Channel().user.channelUserId = InstallationId();
    g_callbacks.login->onLoginSuccess(Channel().user, custom);
}

void AnswerLogout(const std::string& custom) {
    if (g_callbacks.login) g_callbacks.login->onLogout(custom);
}

void AnswerExit() {
    if (!g_callbacks.exit) return;
    if (Channel().exitAnswer == ChannelStandIn::ExitAnswer::kNoQuestion) return g_callbacks.exit->onNoExiterProvide();
    g_callbacks.exit->onSDKExit(Channel().exitAnswer == ChannelStandIn::ExitAnswer::kConfirmed);
}

}  // namespace

ChannelStandIn& Channel() {
    return engine::Lasting<ChannelStandIn>();
}

void HoldChannelAnswers(bool held) {
    Answers().Hold(held);
}

void ResetChannel() {
    Answers().Clear();
    Answers().Hold(false);
    g_callbacks = {};
    Channel() = {};
}

void SFGameNativeInterface::setInitCallback(SFNativeOnlineInitCallback* callback) {
    g_callbacks.init = callback;
    if (callback) Answers().Post(AnswerInit);
}

void SFGameNativeInterface::setLoginCallback(SFNativeOnlineLoginCallback* callback) {
    g_callbacks.login = callback;
}

void SFGameNativeInterface::setExitCallback(SFNativeOnlineExitCallback* callback) {
    g_callbacks.exit = callback;
}

void SFGameNativeInterface::login(const std::string& custom) {
    ++Channel().loginsAsked;
    Answers().Post([custom] { AnswerLogin(custom); });
}

void SFGameNativeInterface::logout(const std::string& custom) {
    Answers().Post([custom] { AnswerLogout(custom); });
}

void SFGameNativeInterface::exit() {
    Answers().Post(AnswerExit);
}

void SFGameNativeInterface::onDestroy() {
    Answers().Clear();
    Channel().destroyed = true;
}

void SFGameNativeInterface::setData(const std::string& kind, const std::string& json) {
    Channel().data[kind] = json;
}

void SFGameNativeInterface::setRoleData(const std::string& roleId, const std::string& roleName,
                                        const std::string& level, const std::string& zoneId,
                                        const std::string& zoneName) {
    Channel().role = {roleId, roleName, level, zoneId, zoneName};
}

}  // namespace platform
