#pragma once

#include <cstdint>

// A player's place in the arena's score table.
struct SOrvikScore {
    uint32_t scores = 0;
    uint32_t time = 0;  // when the score was reached
};
