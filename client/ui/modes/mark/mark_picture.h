#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/tree/node.h"

// The lit layers of a window's marks, which fade in and out together. The progress is stored in a static for each kind
// of window, so it continues where the last window has stopped.
class CMarkGlows {
public:
    explicit CMarkGlows(int& step) : m_step(step) {}

    void Add(engine::Ref<engine::Node> layer) { m_layers.push_back(std::move(layer)); }
    void Blink();  // once a frame

private:
    int& m_step;
    int m_opacity = 255;
    std::vector<engine::Ref<engine::Node>> m_layers;  // layers that have left their parent are dropped
};

// A mark in its three layers, on z 1. Those whose step the level has reached are lit, and the next one is on its way
// from a dim look to its colours. Without a level all are lit. Nothing for a type that does not exist.
void PutMarkPicture(engine::Node& parent, int type, engine::Vec2 position, float scale, CMarkGlows& glows,
                    std::optional<int> level = {});
