#pragma once

#include <cstdint>

class CGameBaseLayer;

// Leads from the tasks' window to the place where a task of that kind ("tinyType") can be done, if that place is open.
// Then the window closes. When the player returns from there, it opens again.
void OpenGoToScene(CGameBaseLayer& tasks, uint32_t kind);
