#pragma once

#include <cstdint>
#include <functional>

// Presents a hero that the player has just received on the whole screen, until the player taps OK.
//
//     RevealHero(npcId);                       // a summoned one
//     RevealHero(npcId, true, [] { ... });     // the player already had this hero and gets soul stones; then continue
//
// While no hub is shown it does nothing, and doesn't call the function either. A hero that isn't in the table is
// skipped.
void RevealHero(uint32_t npcId, bool asFragments = false, std::function<void()> then = {});
