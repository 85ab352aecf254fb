#pragma once

#include <cstdint>

struct SExplorePlaceData;

// Opens the window with the places of an area, or shows them there when it is open.
void ShowExplorePlaces(int areaId);

// Whether the player can land at that place, apart from special tickets. If not, a message gives the reason.
bool CheckLanding(const SExplorePlaceData& place, uint8_t stageType);
