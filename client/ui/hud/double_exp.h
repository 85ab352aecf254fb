#pragma once

#include <cstdint>

#include "engine/pictures/sprite.h"
#include "engine/text/label.h"

// Tells for how long the campaign still pays double experience; hidden while it does not.
class CDoubleExpBadge : public engine::Node {
public:
    CDoubleExpBadge();

    void ShowUntil(uint32_t endTime);  // in server seconds

private:
    void DoubleTime(uint32_t secondsLeft);

    engine::Sprite* m_shade = nullptr;
    engine::Label* m_text = nullptr;
};
