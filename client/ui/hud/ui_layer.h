#pragma once

#include "client/ui/framework/window_dispatcher.h"

// The HUD over the main city, and the parent of every window.
class CGameUILayer : public CWindowDispatcher {
public:
    // Each shows what the player has now; nothing without a player.
    void updateAll();
    void updateHead();  // these two also on his card, if that is open
    void updateName();
    void updateLv();
    void updateVip();
    void updateGold(bool pulse);
    void updateDiamond(bool pulse);
    void updateBp();
    void CreateDoubleTime();
    void CreateLeaveTime();
    void UpData7Day();
};

CGameUILayer* Hud();  // null unless the hub is shown
