#pragma once

#include <cstdint>
#include <string>

#include "client/core/base_scene.h"

namespace engine {
class Sprite;
}
class CGameCreateRole;
class CQueueTip;

// What the player sees between his login and the city: his place in the queue and, without a role, the name entry.
//
// The role stage says what to show. The scene may outlive it, so it looks the stage up when it has a name to send.
class CGameCreateCharScene : public CGameBaseScene {
public:
    bool init() override;

    void updateWaitTip(int32_t position);  // shows it too
    void hideWaitTip();

    void addCreateName();  // or brings it back, with the name that it held
    void RefuseName();     // tells the player so, and lets him try another

private:
    void ShowCityGate();
    bool TouchEditNameOk(const std::string& name);

    engine::Sprite* m_background = nullptr;
    CQueueTip* m_queueTip = nullptr;  // these three are null until they are first shown
    CGameCreateRole* m_nameEntry = nullptr;
    engine::Node* m_loadingText = nullptr;
};
