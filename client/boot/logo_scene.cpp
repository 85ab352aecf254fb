#include "client/boot/logo_scene.h"

#include "client/boot/launcher.h"
#include "client/core/client_config.h"
#include "client/core/plugins.h"
#include "client/core/screen_fit.h"
#include "client/data/file_names.h"
#include "engine/host/screen.h"
#include "engine/pictures/sprite.h"
#include "qo_lib/time.h"

using namespace engine;
using qo_lib::QoTime;

namespace {

constexpr uint32_t kLogoMs = 2000;

}  // namespace

Ref<Scene> CWellcome::scene() {
    Ref<Scene> scene = create<Scene>();
    scene->Add(create<CWellcome>());
    return scene;
}

bool CWellcome::init() {
    LoadCfgUser(m_config);
    const std::string channel = PluginsMgr()->GetChannelId();
    m_skipped = m_config["skiplogo"][channel.c_str()];
    SetFill(m_skipped ? kBlack : kWhite);
    if (!m_skipped) {
        const std::string& name = m_config["logo"][channel.c_str()].value;
        const Ref<Sprite> own = name.empty() ? nullptr : Sprite::FromFile("res/" + name);
        Add(own ? own : Sprite::FromFile(kLogoPicture), At(Middle()));
    }
    AskToLeaveOnBack(*this, m_config);  // the SDK may never be ready
    StartUpdates();
    return true;
}

void CWellcome::update(float) {
    if (PluginsMgr()->CheckExitGame()) return;
    ViewAutoScale();
    if (GetSize() != ScreenSize()) return ShowScene(scene());  // the app has started upright, and the phone has turned
    if (IsOver()) ShowScene(HelloWorld::createScene());
}

bool CWellcome::IsOver() {
    if (m_skipped) return true;
    // Any answer shows that the SDK is ready: one that logs in by itself has soon moved on to another state.
    if (!m_start && PluginsMgr()->IsPluginsLogin() && PluginsMgr()->GetLoginState() == kLoginIdle) return false;
    const uint32_t now = QoTime::Milliseconds();
    if (!m_start) m_start = now;
    return QoTime::Elapsed(*m_start, now) > kLogoMs;
}
