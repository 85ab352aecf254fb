#pragma once

#include <cstdint>

// The week of the war for the family mines, by the server's clock and the settings of the section "mining".
enum EWarPhase : uint8_t {
    kWarApplying = 0,   // all week long: families apply for mines, and their holders choose defenders
    kWarPreparing = 1,  // no more
    kWarFighting = 2,
};

struct SWarStep {
    EWarPhase phase = kWarApplying;
    uint32_t seconds = 0;  // until the next one
};

SWarStep GetWarStep(uint32_t serverTime);
