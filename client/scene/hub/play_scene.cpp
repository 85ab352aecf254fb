#include "client/scene/hub/play_scene.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "client/core/fonts.h"
#include "client/core/game_client.h"
#include "client/core/pictures_ahead.h"
#include "client/core/stage.h"
#include "client/scene/hub/main_city.h"
#include "client/ui/framework/base_layer.h"
#include "client/ui/framework/ui_constants.h"
#include "client/ui/guide/guide_layer.h"
#include "client/ui/hud/ui_layer.h"
#include "qo_lib/time.h"

using namespace engine;

namespace {

uint32_t NewestWindow(const Node& node) {
    const auto* window = dynamic_cast<const CGameBaseLayer*>(&node);
    uint32_t newest = window ? window->number : 0;
    for (const auto& child : node.Children()) newest = std::max(newest, NewestWindow(*child));
    return newest;
}

// Swallows a touch that follows the last one it let pass too closely, so that a double tap opens nothing twice. It
// waits longer at the same place when a window or a question has opened since, because nobody can have read that yet.
class CGameLimitTouch : public Layer {
public:
    CGameLimitTouch() {
        ListenToTouches(kAheadOfAll).began = [this](Touch& touch) {
            if (m_begun) m_lastPassed = m_begun;  // a message has taken the former touch, which counts as passed
            m_begun = {qo_lib::QoTime::Milliseconds(), touch.point, NewestWindow(*Parent())};
            return false;
        };
        SwallowTouches().began = [this](Touch&) {
            const STouch now = *std::exchange(m_begun, std::nullopt);
            if (m_lastPassed && now.time - m_lastPassed->time <= PauseBefore(now)) return true;
            m_lastPassed = now;
            return false;
        };
    }

private:
    struct STouch {
        uint32_t time;
        Vec2 point;
        uint32_t newestWindow;
    };

    uint32_t PauseBefore(const STouch& next) const {
        constexpr uint32_t kPauseMs = 300;
        constexpr uint32_t kReadingMs = 600;
        constexpr float kFinger = 50;
        const bool isSamePlace = (next.point - m_lastPassed->point).Length() < kFinger;
        return isSamePlace && next.newestWindow > m_lastPassed->newestWindow ? kReadingMs : kPauseMs;
    }

    std::optional<STouch> m_begun;  // until this layer is asked whether to swallow it
    std::optional<STouch> m_lastPassed;
};

}  // namespace

bool CGamePlayScene::init() {
    if (!CGameBaseScene::init()) return false;
    App()->Preloads().LoadAllPlistRes();
    App()->Preloads().LoadHeroRes();
    m_fontSheet = SheetHold(GetFontPath() + "common_1.plist");

    m_city = Add(create<CGameMainCity>(), 1);
    if (!m_city) return false;
    m_hud = Add(create<CGameUILayer>(), 2, 2);
    if (!m_hud) return false;
    Add(create<CGameLimitTouch>(), 3);  // before the guide, which is then asked first and hides hasty touches from it
    m_hud->Add(create<CGameGuideLayer>(m_city), CGameGuideLayer::kHubZ);

    App()->Panels().ClearPanel();
    App()->Panels().OpenPanel(kPanelMainCity);
    return true;
}

// The city's sheets are by far the largest. Of the sheets that all windows share, the HUD shows only the heads.
void CGamePlayScene::ReadAhead(CPicturesAhead& pictures) {
    for (const char* sheet : CGameMainCity::kSheets) pictures.ReadLater(SheetTextureFile(sheet));
    for (const std::string& sheet : CGameUILayer::Sheets()) pictures.ReadLater(SheetTextureFile(sheet));
    for (const char* sheet : {"res/city/props.plist", "res/plist/heads.plist"}) {
        pictures.ReadLater(SheetTextureFile(sheet));
    }
}

CWindowDispatcher* CGamePlayScene::GetWindows() const {
    return m_hud;
}

CGamePlayScene* HubScene() {
    const CGameStage* stage = App() ? App()->GetCurStage() : nullptr;
    return stage ? dynamic_cast<CGamePlayScene*>(stage->GetScene()) : nullptr;
}
