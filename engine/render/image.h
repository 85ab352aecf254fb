#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/color.h"

namespace engine {

// Pixels in memory, row by row from the top, with colour and opacity not multiplied together.
struct Image {
    int width = 0;
    int height = 0;
    std::vector<Color> pixels;

    Image() = default;
    Image(int columns, int rows, Color fill = kTransparent)
        : width(columns), height(rows), pixels(static_cast<size_t>(columns) * rows, fill) {}

    bool IsEmpty() const { return pixels.empty(); }
    Color& At(int x, int y) { return pixels[static_cast<size_t>(y) * width + x]; }
    Color At(int x, int y) const { return pixels[static_cast<size_t>(y) * width + x]; }
};

Image DecodePng(std::string_view bytes);  // empty for bytes that are no picture, or too large a one
bool SavePng(const Image& image, const std::string& path);

}  // namespace engine
