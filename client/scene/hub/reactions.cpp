// What the main city does on the model's events.

#include "client/core/reactions.h"
#include "client/core/client_events.h"
#include "client/scene/hub/main_city.h"
#include "common/model/creature/creature_events.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"

namespace {

// Without a shown hub the event is simply dropped; the next city refreshes itself in onEnter.
void RefreshCity() {
    if (MainCity()) MainCity()->RefreshBuliding();
}

const RegisterReactions reactions("hub", [](CReactions& on) {
    on.Event(EV_UserEnterWorld, RefreshCity);
    // A city made before the player existed has no strollers yet, so they are chosen here.
    on.Event(EV_UserEnterWorld, [] {
        if (MainCity()) MainCity()->CreateShowCreature();
    });
    on.Event(CEV_USER_UPDATED, RefreshCity);
    on.Event(EV_CreLevelUp, [](CGameCreature* creature) {
        // Other creatures level up too, and only the player's own level concerns the city.
        if (creature == GetUser()) RefreshCity();
    });
    on.Event(CEV_ENTRANCE_CHANGED, [](EFUNC_TYPE id) {
        if (MainCity()) MainCity()->RefreshBuliding(id);
    });
});

}  // namespace
