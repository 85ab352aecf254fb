#pragma once

#include <cstdint>

// What the screens tell about themselves, so that guide steps and hints can be written as formulas.

extern uint32_t g_clickTime;    // the second of the last touch or change of panels
extern int32_t g_showHeroGrid;  // the roster index of the hero in the hero panel
extern int32_t g_RolePanelNum;  // the hero panel's page
extern int32_t g_MarkPanelNum;  // 1 on the mark panel's level-up page, 2 on its wash page, 0 after either's button
extern bool g_bExploreHaveNew;
extern int32_t g_familyCanJoin;  // 0 unless the server has listed a family to join

void NoteClick();
uint32_t GetUntouchTime();  // seconds since g_clickTime

void ResetInterfaceState();  // for a new start, whose first seconds never count as idle
