#pragma once

#include "client/ui/framework/function_ids.h"
#include "engine/tree/layer.h"

// The main city: three layers that scroll sideways at their own speeds, and the buildings that open the game's
// functions. The hub scene owns it; find it through MainCity each time.
//
//     if (CGameMainCity* city = MainCity()) city->RefreshBuliding();
class CGameMainCity : public engine::Layer {
public:
    void RefreshBuliding();             // gates, merchant and marks, by the player's state; nothing without a player
    void OpenBuildFunc(EFUNC_TYPE id);  // as a tap on that building
    void SetParNodePos(float x);        // scrolls: 0 is the left end, and the rest lies below 0

    // The travelling merchant.
    void runManComeAction(bool animated);
    void runManLeaveAction(bool animated);
};

CGameMainCity* MainCity();  // null unless the hub is shown
