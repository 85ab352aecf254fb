#pragma once

#include <vector>

#include "desktop/servers.h"
#include "desktop/tourist.h"

namespace desktop {

// What the steps of a tour act on, and what they remember.
struct Trip {
    Tourist& tourist;
    Servers& servers;
    float cityPosition = 0;
    int stamina = 0;
};

struct TourStep {
    enum Trait {
        kPlain = 0,
        kOwnAccount = 1,  // a channel's player does not take it
        kFleeting = 2,    // its picture cannot wait until all has moved into place
        kEndsStart = 4,   // the start is timed up to here
    };

    const char* name;  // of its picture
    int traits;
    bool (*act)(Trip&);
    bool (*hasArrived)(Trip&);
};

const std::vector<TourStep>& TourSteps();

}  // namespace desktop
