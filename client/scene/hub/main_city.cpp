#include "client/scene/hub/main_city.h"

#include "client/scene/hub/play_scene.h"

CGameMainCity* MainCity() {
    const CGamePlayScene* scene = HubScene();
    return scene ? scene->GetCity() : nullptr;
}
