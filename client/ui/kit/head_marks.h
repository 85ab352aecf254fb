#pragma once

namespace engine {
class Node;
}

// What lists of fighters show on a hero's head.

// Greys it, with the reason why he cannot go, such as "UI_BABEL_DEAD"; or with a tick when the key is null.
void PutHeadMask(engine::Node& head, const char* textKey);
// What he has left from earlier fights, as bars at its lower edge or further down: a share of his hit points, and his
// fury.
void PutHeadBars(engine::Node& head, float hitPoints, int fury, float lowered = 0);
