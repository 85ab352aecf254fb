/*
 * A city layer loads its layout and binds the table's buildings of its own layer to it. The front
 * layer adds a pulsing glow and strolling figures once that has worked. The back layer has no
 * buildings and only shows the sky.
 */
#include "client/scene/hub/city_layers.h"

#include "client/ui/framework/widgets.h"
#include "engine/pictures/sprite.h"

using namespace engine;

bool CGameSceneLayer::init() {
    m_root = Add(LoadGameLayout(m_layoutFile));
    if (!m_root) return false;
    m_root->SetTouchable(false);
    SetSize(m_root->GetSize());

    for (const SBuilding& row : AllBuildings()) {
        if (row.layer != m_layer) continue;
        const std::optional<CBuilding> building = CBuilding::FromLayout(row, *m_root);
        // One incomplete building makes the whole layer fail.
        if (!building) return false;
        m_buildings.push_back(*building);
    }
    // The tags are replaced only after all buildings are found, since a new id could equal a tag
    // that is still being searched for.
    for (const CBuilding& building : m_buildings) building.Body().SetTag(building.Row().id);
    return true;
}

CBuilding* CGameSceneLayer::FindBuilding(EFUNC_TYPE id) {
    for (CBuilding& building : m_buildings) {
        if (building.Row().id == id) return &building;
    }
    return nullptr;
}

bool CGameFrontLayer::init() {
    if (!CGameSceneLayer::init()) return false;
    runSunShine();
    m_strollers = std::make_unique<CShowCreatures>(*this);
    return true;
}

void CGameFrontLayer::runSunShine() {
    Sprite& glow = Put<Sprite>(At(Width(), Height()).Anchor(kTopRight), "main_sunshine.png");
    // One round takes 8 seconds.
    glow.Run(act::Forever(act::Sequence({act::FadeIn(3), act::Wait(2), act::FadeOut(3)})));
}

bool CGameBackLayer::init() {
    const Ref<Sprite> sky = Sprite::FromFrame("main_03.png");
    if (!sky) return false;
    SetSize({sky->Width() / 2, sky->Height()});
    // The layer is half as wide as the sky, which is centred on it: a sky of 2000 gives a layer of
    // 1000 and starts at -500.
    Add(sky, At(-sky->Width() / 4, 0).Anchor(kBottomLeft));
    return true;
}
