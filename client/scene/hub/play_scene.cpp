#include "client/scene/hub/play_scene.h"

#include "client/core/game_client.h"
#include "client/core/stages/stage.h"
#include "client/ui/hud/ui_layer.h"

using namespace engine;

bool CGamePlayScene::init() {
    if (!CGameBaseScene::init()) return false;
    App()->Preloads().LoadAllPlistRes();
    App()->Preloads().LoadHeroRes();

    m_hud = Add(create<CGameUILayer>(), 2, 2);
    if (!m_hud) return false;
    App()->Panels().ClearPanel();
    App()->Panels().OpenPanel(kPanelMainCity);
    return true;
}

CGamePlayScene* HubScene() {
    const CGameStage* stage = App() ? App()->GetCurStage() : nullptr;
    return stage ? dynamic_cast<CGamePlayScene*>(stage->GetScene()) : nullptr;
}
