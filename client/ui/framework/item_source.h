#pragma once

#include <functional>
#include <vector>

#include "client/ui/framework/function_ids.h"

class CGameBaseLayer;

// The way back for a player who has followed a where-to-get list into another feature: when that feature's window
// closes, the previous windows are opened again in the same state. It survives the hub, because a battle may follow,
// but ends when the city is shown without that window.
//
//     setToSource(kFuncCampaign, {{kFuncHeroes}, {kFuncHero, [heroId](CGameBaseLayer& window) { ... }}});

struct SToSource {
    EFUNC_TYPE id = kFuncNone;
    // Shows what the window showed before. It only captures ids. Returning false ends the way back at this window.
    std::function<bool(CGameBaseLayer&)> restore = nullptr;
};

// Replaces the previous way. The windows are in the order in which they were opened.
void setToSource(EFUNC_TYPE target, std::vector<SToSource> windows = {});
bool IsItemSource(EFUNC_TYPE id);
void openToSource();  // only once: it forgets the way
