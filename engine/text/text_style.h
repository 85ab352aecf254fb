#pragma once

#include <string>

#include "engine/base/color.h"
#include "engine/base/geometry.h"

namespace engine {

// The game's font, which also stands in for a font file that is missing.
constexpr const char* kDefaultFont = "res/font/w7.ttf";

enum class Align { kLeft, kCentre, kRight };
enum class VerticalAlign { kTop, kCentre, kBottom };

// How a text is set, as one value: TextStyle(24, {231, 160, 56}).Outlined().Wrapped(240).
struct TextStyle {
    float size = 22;
    Color color;  // of the letters alone; the node's colour tints letters and outline
    std::string font = kDefaultFont;
    Color outlineColor = kBlack;
    float outline = 0;  // its width; it does not count in the text's size
    Size area;          // a width above 0 wraps the lines; 0 is as much as the text needs
    Align align = Align::kLeft;
    VerticalAlign verticalAlign = VerticalAlign::kTop;

    TextStyle() = default;
    explicit TextStyle(float fontSize, Color letters = kWhite) : size(fontSize), color(letters) {}

    TextStyle Outlined(Color around = kBlack, float width = 1) const;
    TextStyle Wrapped(float width, float height = 0) const;
    TextStyle Aligned(Align across, VerticalAlign down = VerticalAlign::kTop) const;
};

}  // namespace engine
