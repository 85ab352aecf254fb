#include "client/ui/hud/ui_layer.h"

#include "client/scene/hub/play_scene.h"

CGameUILayer* Hud() {
    return HubScene() ? HubScene()->GetHud() : nullptr;
}
