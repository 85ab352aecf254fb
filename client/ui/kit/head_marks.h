#pragma once

namespace engine {
class Node;
}

// What lists of fighters show on a hero's head.

// Makes the portrait grey, with the reason why the hero can't go, such as "UI_BABEL_DEAD". With null it shows a tick.
void PutHeadMask(engine::Node& head, const char* textKey);
// The hero's remaining strength after earlier fights, as two bars: health and fury. The upper one is at this height.
constexpr float kBarsBelow = -18;
constexpr float kBarsAtUpperEdge = 96;  // where the hero's stars and level matter
void PutHeadBars(engine::Node& head, float hitPoints, int fury, float height);
