#pragma once

#include <string>

#include "engine/base/color.h"
#include "engine/base/geometry.h"

namespace engine {

// The game's font, which also replaces a missing font file.
constexpr const char* kDefaultFont = "res/font/w7.ttf";

enum class Align { kLeft, kCentre, kRight };
enum class VerticalAlign { kTop, kCentre, kBottom };

// How a text looks, as one value: TextStyle(24, {231, 160, 56}).Outlined().Wrapped(240).
struct TextStyle {
    float size = 22;  // a line is 1.2 times as high; 0 or less shows nothing
    Color color;      // of the letters alone; GetColor and SetColor of a text use this colour
    std::string font = kDefaultFont;
    Color outlineColor = kBlack;
    float outline = 0;  // its width; the text's size doesn't include it
    Size area;          // a width above 0 wraps the lines; 0 means as much as the text needs
    Align align = Align::kLeft;
    VerticalAlign verticalAlign = VerticalAlign::kTop;

    TextStyle() = default;
    explicit TextStyle(float fontSize, Color letters = kWhite) : size(fontSize), color(letters) {}

    TextStyle Outlined(Color around = kBlack, float width = 1) const;
    TextStyle Wrapped(float width, float height = 0) const;
    TextStyle Aligned(Align across, VerticalAlign down = VerticalAlign::kTop) const;

    Vec2 Anchor() const;  // the two alignments as a point of the area
};

// Letters from a picture of equal cells, which are ordered by their character codes, row by row.
struct GlyphStrip {
    std::string picture;
    Size cell;
    char first = '0';
};

}  // namespace engine
