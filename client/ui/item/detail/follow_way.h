#pragma once

#include <cstdint>

#include "engine/tree/node.h"

// The kinds of sources in the items' table.
enum EItemWay : int {
    kWayNote = 0,  // leads nowhere, only a text
    kWayCampaign = 1,
    kWayRecharge = 2,
    kWayDraws = 3,
    kWayTasks = 4,
    kWayArena = 5,
    kWayCampWar = 6,
};

// Takes the player from a list of sources to one of them. When that has opened, the previous windows close, and they
// open again after it. If the source is locked, the player gets a message and stays.
void FollowWay(engine::Node& list, int way, int32_t stageId = 0);
