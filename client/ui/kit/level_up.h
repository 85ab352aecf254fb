#pragma once

#include <functional>

#include "client/ui/framework/base_layer.h"

// Congratulates the player on the new level, and takes every touch until the player closes it.
//
//     if (auto* popup = parent.Add(engine::create<CGameUserLevelUp>(), CGameUserLevelUp::kZ)) {
//         popup->OverLoad(oldLevel, oldStamina, newLevel, newStamina);
//     }
class CGameUserLevelUp : public CGameBaseLayer {
public:
    static constexpr int kZ = 10001;

    CGameUserLevelUp() : CGameBaseLayer(50) {}
    bool init() override;

    // Shows it. Without a player, or for equal levels, it removes itself instead.
    void OverLoad(int oldLevel, int oldStamina, int newLevel, int newStamina);

    void CloseUI() override;

private:
    friend bool ShowWaitingLevelUp(std::function<void()> onClosed);

    void runEffectAction();

    std::function<void()> m_onClosed;
};

// For a battle, where the popup is invisible at first, so that it doesn't cover the result. Shows it, and answers false
// when none waits.
bool ShowWaitingLevelUp(std::function<void()> onClosed);
