/*
 * Leaving a fight's map picks the hall to open, and a later tick opens it once the windows exist.
 * A noted way other than the default suppresses the hall for that one leaving.
 */
#include "client/scene/battle/way_back.h"

#include <memory>
#include <utility>

#include "client/core/client_events.h"
#include "client/core/reactions.h"
#include "client/scene/battle/map_client.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/windows.h"
#include "common/model/map/map.h"

namespace {

SBattleMode::ELeave g_way = SBattleMode::kLeaveToWindow;

const RegisterReactions reactions("way_back", [](CReactions& on) {
    // Both reactions share this value, which carries the choice from the event to the tick.
    const auto hall = std::make_shared<EFUNC_TYPE>(kFuncNone);
    on.Event(EV_HeroLeaveMap, [hall] {
        const CMap* map = FightMap();
        // Reading the note also resets it, so it can't affect the next fight.
        const bool goesElsewhere = std::exchange(g_way, SBattleMode::kLeaveToWindow) != SBattleMode::kLeaveToWindow;
        *hall = map && !goesElsewhere ? BattleModeOf(map->type).hall : kFuncNone;
    });
    on.EveryTick([hall] {
        // The value is cleared as it is read, so the hall opens only once.
        if (*hall != kFuncNone && Windows()) Enter(std::exchange(*hall, kFuncNone));
    });
});

}  // namespace

void NoteWayBack(SBattleMode::ELeave how) {
    g_way = how;
}
