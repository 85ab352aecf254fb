#pragma once

#include <cstdint>
#include <functional>

// Presents a hero whom the player has just got, on the whole screen, until he taps OK.
//
//     RevealHero(npcId);                       // a summoned one
//     RevealHero(npcId, true, [] { ... });     // he had him already, and got soul stones; then go on
//
// Nothing while no hub is shown, not even the call back. A hero that no table knows is passed over.
void RevealHero(uint32_t npcId, bool asFragments = false, std::function<void()> then = {});
