#pragma once

#include <vector>

#include "client/ui/framework/function_ids.h"

enum ECityLayer : int { kFrontLayer, kCenterLayer, kBackLayer };  // as mainEffect.csv numbers them

// A building of the main city, and its place in the layout. The entrance with its id decides who may enter, and what it
// shows: see ui/framework/entrances.h.
struct SBuilding {
    // Each names a direct child; 0 is none.
    struct Tags {
        int building;            // of the layout's root
        int plate;               // of the holder; without one the name stands on the holder
        int name;                // of the plate
        int holder = 0;          // of the root; without one it is the building
        int mark = 0;            // of the holder
        int countdownText = 0;   // of the building
        int countdownPanel = 0;  // of the building: the ground of that text
    };

    EFUNC_TYPE id;
    ECityLayer layer;
    Tags tags;
    const char* nameKey;  // null: the layout's own
};

// Where two overlap, the earlier takes the touch. [buildPos] of client_game.ini follows this order.
const std::vector<SBuilding>& AllBuildings();

EFUNC_TYPE GetRealTag(ECityLayer layer, int tag);  // the building that mainEffect.csv means by a tag, or kFuncNone
