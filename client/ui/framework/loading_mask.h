#pragma once

#include <string_view>

namespace engine {
class Node;
}

// The sign that turns while the game connects. It takes every touch, ahead of all boxes, and ends with its scene.
// With a caption it also dims the scene. A scene has one at most; all three take null.
void AddLoadingAction(engine::Node* scene, std::string_view caption = {});
void CloseLoadingAction(engine::Node* scene);
bool HasLoadingAction(const engine::Node* scene);
