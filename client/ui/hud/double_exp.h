#pragma once

#include <cstdint>

#include "engine/pictures/sprite.h"
#include "engine/text/label.h"

// Shows how long the campaign still gives double experience. Hidden while it doesn't.
class CDoubleExpBadge : public engine::Node {
public:
    CDoubleExpBadge();

    void ShowUntil(uint32_t endTime);  // in server seconds

private:
    void DoubleTime(uint32_t secondsLeft);

    engine::Sprite* m_shade = nullptr;
    engine::Label* m_text = nullptr;
};
