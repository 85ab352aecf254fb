#pragma once

#include <cstdint>

struct SExplorePlaceData;

// Opens the window with the places of an area, or shows them there when it is open.
void ShowExplorePlaces(int areaId);

// Whether the player may land at that place, apart from special tickets; if not, he is told why.
bool CheckLanding(const SExplorePlaceData& place, uint8_t stageType);
