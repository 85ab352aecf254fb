#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/color.h"
#include "engine/base/geometry.h"

namespace engine {

// Pixels in memory, row by row from the top, with separate opacity (not premultiplied).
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

// A PNG file in memory, and its name for the log.
struct PngFile {
    std::string name;
    std::string bytes;
};

Size SizeOfPng(const PngFile& file);   // from its first bytes; {0, 0}, with a log line, when it can't become a texture
Image DecodePng(const PngFile& file);  // empty, with a log line, when it is damaged
bool SavePng(const Image& image, const std::string& path);

}  // namespace engine
