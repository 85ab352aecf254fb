// How the HUD follows the player.

#include "client/core/reactions.h"
#include "client/core/client_events.h"
#include "client/core/game_client.h"
#include "client/systems/absence_client.h"
#include "client/ui/hud/ui_layer.h"
#include "client/ui/kit/level_up.h"
#include "common/model/creature/creature_events.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "engine/tree/stage.h"

namespace {

// Pulses the number, unlike updateAll, which sets it without a pulse.
void Event_UserChangedGold() {
    if (Hud()) Hud()->updateGold(true);
}

void Event_UserChangedDiamond() {
    if (Hud()) Hud()->updateDiamond(true);
}

void Event_CreLevelUp(CGameCreature* creature, bool, uint16_t oldLevel, uint16_t newLevel, uint16_t oldStamina,
                      uint16_t newStamina) {
    // Only the player's own level counts; for another creature nothing is shown.
    if (creature != GetUser()) return;
    engine::Node* parent = engine::RunningScene();  // without a HUD it is a battle
    if (CGameUILayer* hud = Hud()) {
        hud->updateLv();
        hud->updateBp();
        hud->CreateLeaveTime();  // nobody buys experience at the highest level
        parent = hud;
    }
    // The HUD is already refreshed by now, so a repeat such as 7 to 7, or an old level of 0, only
    // skips the popup.
    if (!parent || oldLevel == 0 || oldLevel >= newLevel) return;  // the server sends the same level again
    const int z = CGameUserLevelUp::kZ;
    auto* popup = parent->Add(engine::create<CGameUserLevelUp>(), z, z);
    if (!popup) return;
    popup->OverLoad(oldLevel, oldStamina, newLevel, newStamina);
    Hud() ? popup->WaitForLoot() : popup->Wait();
}

// Wraps a HUD method without arguments as a handler. The HUD is looked up when the event comes and
// not when the handler is registered, so one handler serves each later HUD. An event without a HUD
// is dropped, and updateAll in onEnter makes up for it.
std::function<void()> Update(void (CGameUILayer::*update)()) {
    return [update] {
        if (CGameUILayer* hud = Hud()) (hud->*update)();
    };
}

// A static object, so the handlers are registered while the program starts, before there is a HUD.
const RegisterReactions reactions("hud", [](CReactions& on) {
    on.Event(EV_UserEnterWorld, Update(&CGameUILayer::updateAll));
    on.Event(CEV_USER_UPDATED, Update(&CGameUILayer::updateAll));  // any request or answer may have been lost
    on.Event(EV_UserChangeName, Update(&CGameUILayer::updateName));
    on.Event(EV_UserChangeHead, Update(&CGameUILayer::updateHead));
    on.Event(CEV_ABSENCE_ENDED, Update(&CGameUILayer::ShowLeaveTime));
    on.Event(CEV_ABSENCE_LEFT, Update(&CGameUILayer::CreateLeaveTime));
    on.Event(EV_UserChangedBp, Update(&CGameUILayer::updateBp));
    on.Event(EVENT_USER_RECONNECT, Update(&CGameUILayer::CloseWaitingNode));
    on.Event(EV_CreMoneyChanged, Event_UserChangedGold);
    on.Event(EV_CreDiamondChanged, Event_UserChangedDiamond);
    on.Event(EV_CreLevelUp, Event_CreLevelUp);
    // Written out because it passes the id on, which Update cannot do.
    on.Event(CEV_ENTRANCE_CHANGED, [](EFUNC_TYPE id) {
        if (Hud()) Hud()->ShowEntrance(id);
    });
});

}  // namespace
