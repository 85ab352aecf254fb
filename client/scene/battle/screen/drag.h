#pragma once

#include <functional>

#include "engine/tree/layer.h"

// The player draws a line from a hero to the place where the hero should go.
class CHeroDrag : public engine::Layer {
public:
    explicit CHeroDrag(std::function<bool()> takesTouches);

    void Follow();  // once a tick
    void onEnter() override;

private:
    bool Begin(engine::Vec2 point);
    void End(bool walks);

    const std::function<bool()> m_takesTouches;
    uint32_t m_heroId = 0;  // 0 while nothing is dragged
    engine::Vec2 m_point;
    engine::Ref<engine::Node> m_line;
    engine::Ref<engine::Node> m_circle;
};
