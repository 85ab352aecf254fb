#include "client/boot/app_shell.h"

#include <csignal>

#include "client/boot/logo_scene.h"
#include "client/core/game_client.h"
#include "client/core/plugins.h"
#include "client/core/screen_fit.h"
#include "client/update/version_files.h"
#include "engine/services/system_log.h"
#include "engine/tree/clock.h"

namespace {

constexpr float kFrameSeconds = 0.025f;

const engine::RegisterApp<CGameAppShell> app;

void sig_pipe_s(int) {
}

// Writing to a closed socket must not end the process. A Java VM may have seen to that, and wants its handler kept.
void SurviveBrokenPipes() {
    struct sigaction present {};
    if (sigaction(SIGPIPE, nullptr, &present) != 0 || present.sa_handler == SIG_DFL) std::signal(SIGPIPE, sig_pipe_s);
}

}  // namespace

bool CGameAppShell::onLaunched() {
    PluginsMgr()->CancelAllLocalNotification();
    SurviveBrokenPipes();
    OpenUpdateFolder();
    engine::SetFrameInterval(kFrameSeconds);
    ViewAutoScale();
    engine::SetNotificationNode(engine::create<engine::Node>());
    PluginsMgr()->InitPlugins();
    engine::SystemLog("the game starts");
    engine::ShowScene(CWellcome::scene());
    PluginsMgr()->CancelAllLocalNotification();  // a channel may be unable to before its initialisation
    return true;
}

void CGameAppShell::onBackground() {
    if (CGameClient* client = ::App()) client->Notifications().SendLocalMessage();
    PluginsMgr()->OnAppEnterBackground();
}

void CGameAppShell::onForeground() {
    PluginsMgr()->CancelAllLocalNotification();
    PluginsMgr()->OnAppEnterForeground();
}
