#pragma once

#include "client/ui/framework/window_dispatcher.h"

// The HUD over the main city, and the parent of every window.
class CGameUILayer : public CWindowDispatcher {};

CGameUILayer* Hud();  // null unless the hub is shown
