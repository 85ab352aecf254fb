#pragma once

#include <cstdint>
#include <string>

#include "client/core/base_scene.h"

namespace engine {
class Sprite;
}
class CGameCreateRole;
class CQueueTip;

// What the player sees between the login and the city: the place in the queue and, without a role, the entry of a name.
//
// The role stage says what to show. The scene may outlive it, so it searches for the stage when it has a name to send.
class CGameCreateCharScene : public CGameBaseScene {
public:
    bool init() override;

    void updateWaitTip(int32_t position);  // shows it too
    void hideWaitTip();

    void addCreateName();  // or shows it again, with the name that was typed
    void RefuseName();     // tells the player, who can then try another name

private:
    void ShowCityGate();
    bool TouchEditNameOk(const std::string& name);

    engine::Sprite* m_background = nullptr;
    CQueueTip* m_queueTip = nullptr;  // these three are null until they are first shown
    CGameCreateRole* m_nameEntry = nullptr;
    engine::Node* m_loadingText = nullptr;
};
