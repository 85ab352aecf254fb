// A fight between players continues without a player whose connection is lost. The player gets a message after
// returning to the city.

#include <memory>
#include <utility>

#include "client/core/client_events.h"
#include "client/core/reactions.h"
#include "client/scene/battle/map_client.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/windows.h"
#include "common/model/map/map.h"
#include "common/model/user/user_events.h"

namespace {

const RegisterReactions reactions("lost fight", [](CReactions& on) {
    struct SState {
        bool isDecided = false;
        bool isLost = false;
    };
    const auto state = std::make_shared<SState>();
    on.Event(EV_HeroEnterMap, [state] { state->isDecided = false; });
    on.Event(CEV_SERVER_FIGHT, [state](int step) { state->isDecided |= step != kServerFightRuns; });
    on.Event(EVENT_USER_RECONNECT, [state] {
        const CMap* map = FightMap();
        state->isLost = map && map->IsServerWar() && !state->isDecided;
    });
    on.EveryTick([state] {
        if (!Windows() || !MapSystem() || FightMap() || !std::exchange(state->isLost, false)) return;
        ShowTip(LanStringFind("BATTLE_LINK_LOST"));
    });
});

}  // namespace
