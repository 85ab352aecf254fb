#pragma once

#include "client/core/base_scene.h"

class CGameMainCity;
class CPicturesAhead;
class CGameUILayer;

// The scene between fights: the main city under the HUD.
//
// The game stage creates a new one whenever the player returns, so find it through HubScene and keep no pointer into
// it.
class CGamePlayScene : public CGameBaseScene {
public:
    bool init() override;
    static void ReadAhead(CPicturesAhead& pictures);  // what its first frame shows

    CWindowDispatcher* GetWindows() const override;
    CGameMainCity* GetCity() const { return m_city; }

private:
    engine::SheetHold m_fontSheet;
    CGameMainCity* m_city = nullptr;
    CGameUILayer* m_hud = nullptr;
};

CGamePlayScene* HubScene();  // null unless it is the current stage's scene
