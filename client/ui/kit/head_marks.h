#pragma once

namespace engine {
class Node;
}

// What lists of fighters show on a hero's head.

// Greys it, with the reason why he cannot go, such as "UI_BABEL_DEAD"; or with a tick when the key is null.
void PutHeadMask(engine::Node& head, const char* textKey);
// What he has left from earlier fights, as two bars of which the upper stands at this height: a share of his hit
// points, and his fury.
constexpr float kBarsBelow = -18;
constexpr float kBarsAtUpperEdge = 96;  // where his stars and his level matter
void PutHeadBars(engine::Node& head, float hitPoints, int fury, float height);
