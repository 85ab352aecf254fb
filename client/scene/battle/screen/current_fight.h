#pragma once

#include "client/scene/battle/display_npc.h"
#include "client/scene/battle/map_client.h"
#include "client/scene/battle/map_scene.h"
#include "common/battle/fighters.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"

// The fighters on the map that is shown, for the parts of the battle screen.

inline bool IsOwn(const CGameNpc& npc) {
    return npc.side == kOwnSide;
}

// Calls visit(CGameNpc&, CDisplayNpc&) for all that are on the map and have a figure. A visit may remove any of them.
template <class Visit>
void ForEachFighter(Visit visit) {
    if (!FightMap() || !FightScene()) return;
    FightMap()->ForEachCreature([&visit](CGameCreature& creature) {
        CGameNpc* npc = ObjectCast<CGameNpc>(&creature);
        CDisplayNpc* figure = npc && FightScene() ? FightScene()->FindCreature(npc->GetObjId()) : nullptr;
        if (figure) visit(*npc, *figure);
    });
}
