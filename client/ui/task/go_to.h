#pragma once

#include <cstdint>

class CGameBaseLayer;

// Leads from the tasks' window to where a task of that kind ("tinyType") is done, by the gate of that place. The
// window closes if it does; where the player returns to it from there, it opens anew.
void OpenGoToScene(CGameBaseLayer& tasks, uint32_t kind);
