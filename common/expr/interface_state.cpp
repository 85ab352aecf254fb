/*
 * Holds the screen values that formulas read and derives the idle time from the last noted click;
 * creating an evaluator resets them all.
 */
#include "common/expr/interface_state.h"

#include "qo_lib/time.h"

using qo_lib::QoTime;

uint32_t g_clickTime = 0;
int32_t g_showHeroGrid = 0;
int32_t g_RolePanelNum = 0;
int32_t g_MarkPanelNum = 0;
bool g_bExploreHaveNew = false;
int32_t g_familyCanJoin = 0;

void NoteClick() {
    g_clickTime = QoTime::Second();
}

uint32_t GetUntouchTime() {
    const uint32_t now = QoTime::Second();
    // The click time can lie ahead after a reset, and the unsigned difference would then wrap.
    // After a reset at second 100 it is 110: second 105 gives 0 and second 125 gives 15.
    return now > g_clickTime ? now - g_clickTime : 0;
}

void ResetInterfaceState() {
    constexpr uint32_t kStartSeconds = 10;
    g_clickTime = QoTime::Second() + kStartSeconds;
    g_showHeroGrid = g_RolePanelNum = g_MarkPanelNum = g_familyCanJoin = 0;
    g_bExploreHaveNew = false;
}
