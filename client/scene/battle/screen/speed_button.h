#pragma once

#include <functional>

#include "engine/pictures/sprite.h"
#include "engine/text/label.h"

// Speeds the whole battle up, as far as the game's script allows the player. His choice holds for later battles; it is
// the scene that gives the engine its own speed back.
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
