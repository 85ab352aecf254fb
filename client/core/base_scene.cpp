/*
 * Drives the client from the frames of the running scene: a tick serves the network when that is
 * due, then the plugins and the application, and at last completes a pending load of sheets.
 * LoadPlist begins a load and FinishLoading ends it with the callback. The callback has to be set
 * before LoadPlist, which finishes at once when the load is synchronous or the list is empty.
 */
#include "client/core/base_scene.h"

#include "client/core/game_client.h"
#include "client/core/java_bridge.h"
#include "client/core/plugins.h"
#include "engine/host/app.h"
#include "engine/services/system_log.h"
#include "qo_lib/base.h"

bool CGameBaseScene::init() {
    if (!Scene::init()) return false;
    EveryFrame(&CGameBaseScene::Tick);
    ListenToKeys([this](engine::Key key, bool pressed) { pressed ? onKeyPressed(key) : onKeyReleased(key); });
    return true;
}

void CGameBaseScene::Tick(float seconds) {
    if (PluginsMgr()->CheckExitGame()) return;
    if (App()) {
        if (App()->Clocks().IsNetworkTickDue(seconds)) qo_lib::QoBase::Instance().Tick();
        PluginsMgr()->Tick();
        // App() is asked again, as the application may have gone during the plugins' tick.
        if (App()) App()->OnFrameMove(seconds);
    }
    if (m_loading && m_loading->pictures.IsDone()) FinishLoading();
}

void CGameBaseScene::LoadPlist(std::vector<std::string> sheets, bool async) {
    m_loading = std::make_unique<Loading>();
    m_loading->sheets = std::move(sheets);
    if (!async || m_loading->sheets.empty()) return FinishLoading();
    for (const std::string& sheet : m_loading->sheets) m_loading->pictures.Read(engine::SheetTextureFile(sheet));
}

// The new sheets are loaded before the old ones are released, so that a sheet in both lists isn't read again.
void CGameBaseScene::FinishLoading() {
    m_sheets = std::vector<engine::SheetHold>(m_loading->sheets.begin(), m_loading->sheets.end());
    // This comes before the callback, so that isFinishLoading() is true inside it and a LoadPlist
    // called from there isn't thrown away afterwards.
    m_loading.reset();
    if (const std::function<void()> onLoaded = m_onLoaded) onLoaded();  // a copy: it may set another
}

void CGameBaseScene::unLoadPlist() {
    // A load that is still under way is dropped as well, and its callback is not called.
    m_loading.reset();
    m_sheets.clear();
}

void CGameBaseScene::setLoadingCallBack(LoadingCallBack callback, uint32_t first, uint32_t second) {
    m_onLoaded = nullptr;
    if (callback) m_onLoaded = [=] { callback(first, second); };
}

void CGameBaseScene::RegisterCmd(int id, CCmdChannel::Handler handler, const char* name, const char* description) {
    m_channel.AddCmd(id, std::move(handler), name, description);
}

void CGameBaseScene::onKeyReleased(engine::Key key) {
    engine::SystemLog("key:%d", static_cast<int>(key));
    if (key == engine::Key::kBack) PluginsMgr()->ShowExitBox();
}

void CGameBaseScene::OnKeyExit(int answer) {
    OnKeyExitFunc(answer);
}

void OnKeyExitFunc(int answer) {
    if (answer == kDialogNegative) return;
    PluginsMgr()->BeforeExitPlugins();
    engine::Quit();
}
