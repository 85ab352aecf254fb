#pragma once

#include <cstdint>

#include "tools/draw_assets/source.h"

namespace art {

// Pixels in memory, row by row from the top, in cairo's form.
struct Bitmap {
    int width = 0;
    int height = 0;
    std::vector<uint32_t> pixels;

    Bitmap() = default;
    Bitmap(int columns, int rows) : width(columns), height(rows), pixels(static_cast<size_t>(columns) * rows) {}

    // Replaces what is there, and repeats the picture's edge pixels for "margin" pixels around it.
    void Put(const Bitmap& picture, int x, int y, int margin);
    // Draws over what is there. SVG that cannot be drawn fails the run, in the name of "where".
    void Paint(const std::string& svg, const std::string& where);
    // Without filters, flat colours make a smaller file, and one that the game reads in half the time.
    std::string Png() const;
};

}  // namespace art
