/*
 * Looks up the current map and scene, null without a map system.
 */
#include "client/scene/battle/screen/current_fight.h"

#include "client/scene/battle/map_client.h"

CMap* FightMap() {
    return MapSystem() ? MapSystem()->GetCurMap() : nullptr;
}

CMapScene* FightScene() {
    return MapSystem() ? MapSystem()->GetCurScene() : nullptr;
}
