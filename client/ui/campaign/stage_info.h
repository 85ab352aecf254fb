#pragma once

#include <cstdint>

// Opens the window of a stage: its enemies, its possible drops, and the ways to play it.
void ShowStageInfo(int32_t stageId);

void ShowBattleGuide();  // how a fight is won
