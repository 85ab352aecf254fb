#pragma once

#include <cstdint>

// The state of the screens, so that steps of the guide and hints can be written as formulas.

extern uint32_t g_clickTime;    // the second in which the player last touched the screen or the panels changed
extern int32_t g_showHeroGrid;  // the roster index of the hero in the hero panel
extern int32_t g_RolePanelNum;  // the hero panel's page
// 1 on the mark panel's level-up page, 2 on its refining page, 0 after a tap on either button
extern int32_t g_MarkPanelNum;
extern bool g_bExploreHaveNew;
extern int32_t g_familyCanJoin;  // 0 unless the server has listed a family to join

void NoteClick();
uint32_t GetUntouchTime();  // seconds since g_clickTime

void ResetInterfaceState();  // for a new start, so that its first seconds don't count as idle
