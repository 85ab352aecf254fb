// What follows when the player has gained VIP points.

#include "client/core/reactions.h"
#include "client/ui/hud/ui_layer.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/systems/recharge/recharge_system.h"
#include "common/world/game_host.h"

namespace {

void Event_UserRewardVip(CGameUser* user) {
    if (user && user == GetUser()) user->UpdateVipInfo();  // first, otherwise the badge would show the previous level
    if (Hud()) Hud()->updateVip();
}

void Event_Recharge() {
    if (Hud()) Hud()->updateVip();
}

const RegisterReactions reactions("recharge", [](CReactions& on) {
    on.Event(EV_UserRewardVip, Event_UserRewardVip);
    on.Event(EVENT_RECHARGE, Event_Recharge);
});

}  // namespace
