#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

#include "client/ui/framework/function_ids.h"

class CGameUser;

enum ECityLayer : int { kFrontLayer, kCenterLayer, kBackLayer };  // as mainEffect.csv numbers them

// A building of the main city: where its layout has it, who may enter, and what it shows of its feature.
//
// Every rule may be empty. Without any it is always there and open, and a tap opens the window of its id.
struct SBuilding {
    using Condition = std::function<bool(const CGameUser&)>;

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
    struct Gate {
        Condition isOpen;  // a closed building is grey
        std::function<void(const CGameUser&)> refuse;
    };
    struct TimeLeft {
        uint32_t seconds;
        const char* formatKey;  // with the placeholders of hours, minutes and seconds
    };
    struct Signs {
        Condition isPresent;
        Condition isMarked;
        // Asked several times a second, and isPresent with it. Nothing hides the countdown.
        std::function<std::optional<TimeLeft>(const CGameUser&)> timeLeft;
    };

    EFUNC_TYPE id;
    ECityLayer layer;
    Tags tags;
    const char* nameKey;  // null: the layout's own
    Gate gate = {};
    std::function<void(EFUNC_TYPE)> enter = {};
    Signs signs = {};
};

// Where two overlap, the earlier takes the touch. [buildPos] of client_game.ini follows this order.
const std::vector<SBuilding>& AllBuildings();

EFUNC_TYPE GetRealTag(ECityLayer layer, int tag);  // the building that mainEffect.csv means by a tag, or kFuncNone
