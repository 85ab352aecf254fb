// While the server has not answered that the player has shared the game, the HUD waits.

#include "client/core/reactions.h"
#include "client/systems/share_client.h"
#include "client/ui/hud/ui_layer.h"
#include "client/ui/kit/wait_mask.h"

namespace {

const RegisterReactions reactions("share", [](CReactions& on) {
    on.Event(CEV_SHARE_ASKED, [] {
        if (Hud()) Hud()->SetWaitingNode(engine::create<CGameTaskTongXun>(CGameTaskTongXun::kUntilRemoved));
    });
    on.Event(CEV_SHARE_ANSWERED, [] {
        if (Hud()) Hud()->CloseWaitingNode();
    });
});

}  // namespace
