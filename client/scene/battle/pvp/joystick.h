#pragma once

#include <cstdint>
#include <functional>
#include <optional>

#include "engine/tree/layer.h"

enum EMoveType : int8_t { kMoveLeft = -1, kMoveNone = 0, kMoveRight = 1 };

// The stick that steers a hero. It comes to the thumb, wherever that is put down on the left of the screen; other
// fingers are free for the buttons, which lie in front of it. Once it is let go, or removed, the hero stops.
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
    std::optional<int> m_finger;  // the one that steers
};
