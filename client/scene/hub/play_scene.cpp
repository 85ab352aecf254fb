#include "client/scene/hub/play_scene.h"

#include <optional>

#include "client/core/fonts.h"
#include "client/core/game_client.h"
#include "client/core/pictures_ahead.h"
#include "client/core/stage.h"
#include "client/scene/hub/main_city.h"
#include "client/ui/guide/guide_layer.h"
#include "client/ui/hud/ui_layer.h"
#include "qo_lib/time.h"

using namespace engine;

namespace {

// Swallows a touch that follows the last one it let pass too closely, so that a double tap opens nothing twice.
class CGameLimitTouch : public Layer {
public:
    CGameLimitTouch() {
        SwallowTouches().began = [this](Touch&) {
            const uint32_t now = qo_lib::QoTime::Milliseconds();
            if (m_lastPassed && now - *m_lastPassed <= kPauseMs) return true;
            m_lastPassed = now;
            return false;
        };
    }

private:
    static constexpr uint32_t kPauseMs = 300;

    std::optional<uint32_t> m_lastPassed;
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
    m_hud->Add(create<CGameGuideLayer>(m_city), CGameGuideLayer::kHubZ);
    Add(create<CGameLimitTouch>(), 3);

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
