#pragma once

#include <cstdint>

// Opens the chapter map on the chapter of that stage, or shows it there when it is open. The arrow points at the stage.
void ShowStageOnMap(int32_t stageId, bool withArrow = true);
