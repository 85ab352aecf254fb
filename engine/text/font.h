#pragma once

#include <string>

#include "engine/base/ref.h"
#include "engine/render/texture.h"
#include "engine/text/text_style.h"

namespace engine {

// A part of a texture and its place in a label. It has no texture when there is nothing to draw. The texture belongs to
// its font, or is a glyph page.
struct GlyphQuad {
    const Texture* texture = nullptr;
    Rect area;
    Rect uv;
};

struct Glyph {
    GlyphQuad letter;
    GlyphQuad outline;
};

// Knows the size and look of characters. All lengths are design units, the same on every screen. A font only uses the
// size and the outline's width of a style, and accepts any values.
class Font : public Counted {
public:
    virtual float LineHeight(const TextStyle& style) const = 0;
    virtual float Advance(char32_t character, const TextStyle& style) const = 0;
    virtual float Spacing() const { return 0; }  // the part of each advance that lies between two characters

    // The glyph of a character whose area begins at the pen, on the bottom edge of its line. The density is pixels per
    // unit.
    virtual Glyph Shape(char32_t character, const TextStyle& style, Vec2 pen, Vec2 density) = 0;
};

// A file is opened only once. These functions never give null: the default font replaces a missing or damaged file.
// Without the default font, and for a strip without its picture, nothing is drawn.
Ref<Font> FindFont(const std::string& file);
Ref<Font> FindFont(const GlyphStrip& strip);

void ForgetFonts();  // also drops the glyph pages; a label keeps its font

}  // namespace engine
