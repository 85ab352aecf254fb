/*
 * Owns the single plug-in manager and holds what its kinds share. Restart and exit are only
 * requested at first: the restart runs later on the main thread, the exit when CheckExitGame is
 * next called.
 */
#include "client/core/plugins.h"

#include <utility>

#include "client/boot/app_start.h"
#include "client/boot/launcher.h"
#include "client/boot/plugins_android.h"
#include "client/core/java_bridge.h"
#include "common/data/language.h"
#include "common/world/events.h"
#include "engine/host/app.h"
#include "engine/services/main_thread.h"

qo_lib::QoEventDefine CEV_STAYS_IN_GAME("StaysInGame", "");

bool g_bOpenPlugins = true;

namespace {

std::unique_ptr<CPluginsMgr> g_manager;

}  // namespace

CPluginsMgr* PluginsMgr() {
    // The flag is read when a manager is created; changing it later has no effect on the one that
    // exists.
    if (!g_manager) {
        g_manager = g_bOpenPlugins ? std::make_unique<CPluginsMgrAndroid>() : std::make_unique<CPluginsMgr>();
    }
    return g_manager.get();
}

void SetPluginsMgr(std::unique_ptr<CPluginsMgr> manager) {
    g_manager = std::move(manager);
}

// This is called by stages, windows and callbacks of connections, which must not be deleted while they run.
void CPluginsMgr::RequestRestart() {
    if (std::exchange(m_restartRequested, true)) return;
    engine::PostToMainThread([] {
        // Asks for the manager anew, since the one that posted this may be gone. A new manager has
        // its own flag, and the old request then lapses.
        if (!std::exchange(PluginsMgr()->m_restartRequested, false)) return;
        ExitApp();
        engine::ShowScene(HelloWorld::createScene());
    });
}

void CPluginsMgr::ShowExitBox() {
    ShowSysDialog(LanStringFind("MSG_UI_EXIT"), LanStringFind("MSG_UI_EXIT_APP"), LanStringFind("MSG_UI_EXIT_NO"),
                  LanStringFind("MSG_UI_EXIT_YES"), [](int answer) {
                      if (answer == kDialogPositive) return PluginsMgr()->ExitGame();
                      Broadcast(CEV_STAYS_IN_GAME);
                  });
}

// After true the engine is quitting, and the caller should do nothing more in this frame.
bool CPluginsMgr::CheckExitGame() {
    if (!m_exitRequested) return false;
    BeforeExitPlugins();
    ExitPlugins();
    engine::Quit();
    return true;
}
