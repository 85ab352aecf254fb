#pragma once

#include <functional>

#include "client/ui/framework/base_layer.h"

// Congratulates the player on the new level, and takes every touch until the player closes it.
//
//     if (auto* popup = parent.Add(engine::create<CGameUserLevelUp>(), CGameUserLevelUp::kZ)) {
//         popup->OverLoad(oldLevel, oldStamina, newLevel, newStamina);
//     }
//
// It stays invisible while there is something that the player should see first: in a battle the result, which calls
// ShowWaitingLevelUp, and in the hub what sweeps have brought.
class CGameUserLevelUp : public CGameBaseLayer {
public:
    static constexpr int kZ = 10001;  // and its tag on the HUD

    CGameUserLevelUp() : CGameBaseLayer(50) {}
    bool init() override;

    // Shows it. Without a player, or for equal levels, it removes itself instead.
    void OverLoad(int oldLevel, int oldStamina, int newLevel, int newStamina);
    void Wait();         // for ShowWaitingLevelUp
    void WaitForLoot();  // shows itself when none is shown, which may take a moment to arrive

    void CloseUI() override;

private:
    friend bool ShowWaitingLevelUp(std::function<void()> onClosed);

    void runEffectAction();
    void AppearInTurn(float seconds);
    void Appear();

    std::function<void()> m_onClosed;
};

// For the result of a battle. Answers false when no popup waits.
bool ShowWaitingLevelUp(std::function<void()> onClosed);
