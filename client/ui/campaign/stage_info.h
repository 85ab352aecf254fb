#pragma once

#include <cstdint>

// Opens the window that tells about a stage: its enemies, what it may drop, and the ways to play it.
void ShowStageInfo(int32_t stageId);

void ShowBattleGuide();  // how a fight is won
