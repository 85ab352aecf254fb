#pragma once

#include <cstdint>

#include "engine/pictures/nine_slice.h"

namespace engine {
class Label;
}

// The player's place in a server's queue, on a panel that fits it, with dots that show that the game is alive.
class CQueueTip : public engine::NineSlice {
public:
    CQueueTip();

    void SetPlace(int32_t place);

private:
    void StepDots(float seconds);

    engine::Label& m_text;
    engine::Label& m_dots;
    const float m_dotsWidth;  // of all of them, so that the panel stands still
};
