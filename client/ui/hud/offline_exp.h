#pragma once

#include "client/ui/framework/tip_layer.h"
#include "engine/pictures/sprite.h"

// Offers the experience for the player's last absence once more, for diamonds. Hidden at first, and while its question
// is open. The question appears on its parent.
class COfflineExpButton : public engine::Sprite {
public:
    COfflineExpButton();

    void Refresh();        // shows it while there is something to buy
    void ShowLeaveTime();  // its question

private:
    void Ask(const std::string& text, const char* okKey, std::function<void()> onOk);
    void GoToRecharge();

    engine::Ref<CGameTipLayer> m_question;  // the latest
    const int m_vipNeeded;                  // as it is stored
};
