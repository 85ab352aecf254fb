#pragma once

#include "engine/pictures/sprite.h"

// Offers the experience of the player's last absence once more, for diamonds. Hidden at first, and while its question
// is open; the question goes on its parent.
class COfflineExpButton : public engine::Sprite {
public:
    COfflineExpButton();

private:
    void ShowLeaveTime();
    void Ask(const std::string& text, const char* okKey, std::function<void()> onOk);
    void GoToRecharge();

    const int m_vipNeeded;  // as it is stored
};
