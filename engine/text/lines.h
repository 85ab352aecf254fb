#pragma once

#include <optional>
#include <string_view>

#include "engine/text/font.h"

namespace engine {

struct Line {
    std::string_view text;
    float width = 0;
};

// Cuts a text into lines, one after the other. It borrows everything that it is given.
//
// A line ends at "\n" and when the style's area is full: at a space, which is dropped; next to a Chinese character, but
// never before closing or after opening punctuation; and inside a word only when no line can hold the word. Each line
// has at least one character, however narrow the area is.
class LineBreaker {
public:
    LineBreaker(std::string_view text, const Font& font, const TextStyle& style)
        : m_rest(text), m_font(font), m_style(style) {}

    std::optional<Line> Next();  // an empty text is one line

private:
    std::optional<std::string_view> m_rest;
    const Font& m_font;
    const TextStyle& m_style;
};

// The size of all lines together, in whole units. The height of the style's area is ignored.
Size ExtentOfLines(std::string_view text, const Font& font, const TextStyle& style);

}  // namespace engine
