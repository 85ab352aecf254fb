#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/tree/scene.h"

// Reads a screen as the player does; for tours and for tests.

struct SShownText {
    const engine::Node* node;  // a label, a text widget, a rich label or a button with a title
    std::string text;
};

std::vector<SShownText> ShownTexts(const engine::Node& root);  // from back to front, without the empty ones
const engine::Node* FindShownText(const engine::Node& root, std::string_view text);  // the foremost, or null

template <class T>
std::vector<T*> ShownNodes(engine::Node& root = *engine::RunningScene()) {  // of a kind, from back to front
    std::vector<T*> found;
    if (!root.IsVisible()) return found;
    if (T* node = dynamic_cast<T*>(&root)) found.push_back(node);
    for (const auto& child : root.Children()) {
        for (T* node : ShownNodes<T>(*child)) found.push_back(node);
    }
    return found;
}
