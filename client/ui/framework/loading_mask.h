#pragma once

namespace engine {
class Node;
}

// The sign that turns while the game connects. It takes every touch, ahead of all boxes, and ends with its scene.
// A scene has one at most; all three take null.
void AddLoadingAction(engine::Node* scene);
void CloseLoadingAction(engine::Node* scene);
bool HasLoadingAction(const engine::Node* scene);
