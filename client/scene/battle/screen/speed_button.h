#pragma once

#include <functional>

#include "engine/pictures/sprite.h"
#include "engine/text/label.h"

// Speeds up the whole battle, as far as the game's script allows it for the player. The choice also applies to later
// battles. The scene resets the engine's speed.
class CSpeedButton : public engine::Sprite {
public:
    explicit CSpeedButton(std::function<bool()> takesTaps);

    void onEnter() override;

private:
    void ChangeGameSpeed();
    void ShowSpeed();

    engine::Label& m_speed;
    engine::Label& m_tip;
};
