#pragma once

#include <cstdint>

#include "engine/tree/node.h"

// The kinds of ways in the items' table.
enum EItemWay : int {
    kWayNote = 0,  // leads nowhere, and only tells
    kWayCampaign = 1,
    kWayRecharge = 2,
    kWayDraws = 3,
    kWayTasks = 4,
    kWayArena = 5,
    kWayCampWar = 6,
};

// Takes the player from a list of ways to where one leads. When that has opened, the windows through which he came
// close, and they come back after it. Where it is closed to him he is told so, and stays.
void FollowWay(engine::Node& list, int way, int32_t stageId = 0);
