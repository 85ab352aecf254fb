/*
 * Has the HUD create its double time display when a battle event announces double experience.
 */
#include "client/core/reactions.h"
#include "client/systems/battle_client.h"
#include "client/ui/hud/ui_layer.h"

namespace {

const RegisterReactions reactions("double experience", [](CReactions& on) {
    on.Event(CEV_BATTLE_DOUBLE, [] {
        if (CGameUILayer* hud = Hud()) hud->CreateDoubleTime();
    });
});

}  // namespace
