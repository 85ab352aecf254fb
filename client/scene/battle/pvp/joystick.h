#pragma once

#include <cstdint>
#include <functional>
#include <optional>

#include "engine/tree/layer.h"

enum EMoveType : int8_t { kMoveLeft = -1, kMoveNone = 0, kMoveRight = 1 };

// The stick that steers a hero. It appears under the thumb, anywhere on the left of the screen. Other fingers can use
// the buttons, which are in front of it. When it is released or removed, the hero stops.
class CGameOptionLayer : public engine::Layer {
public:
    explicit CGameOptionLayer(std::function<void(EMoveType)> onWalk);

private:
    bool Begin(const engine::Touch& touch);
    void Move(const engine::Touch& touch);
    void End();

    const std::function<void(EMoveType)> m_onWalk;
    engine::Node& m_base;
    engine::Node& m_knob;
    std::optional<int> m_finger;  // the finger that steers
};
