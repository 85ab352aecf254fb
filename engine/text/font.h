#pragma once

#include <string>

#include "engine/base/ref.h"
#include "engine/render/texture.h"
#include "engine/text/text_style.h"

namespace engine {

// A part of a texture at its place in a label; nothing without a texture. The texture is its font's, or a glyph page.
struct GlyphQuad {
    const Texture* texture = nullptr;
    Rect area;
    Rect uv;
};

struct Glyph {
    GlyphQuad letter;
    GlyphQuad outline;
};

// Knows how much room characters take and what they look like. All lengths are design units, the same on every
// screen. Of a style it reads the size and the outline's width, and stands any value of them.
class Font : public Counted {
public:
    virtual float LineHeight(const TextStyle& style) const = 0;
    virtual float Advance(char32_t character, const TextStyle& style) const = 0;
    virtual float Spacing() const { return 0; }  // the part of each advance that lies between two characters

    // The character whose room begins at the pen, on the bottom edge of its line. The density is pixels per unit.
    virtual Glyph Shape(char32_t character, const TextStyle& style, Vec2 pen, Vec2 density) = 0;
};

// A file is opened once. These never give null: the default font stands in for a file that is missing or damaged,
// and without that too, as for a strip without its picture, nothing is drawn.
Ref<Font> FindFont(const std::string& file);
Ref<Font> FindFont(const GlyphStrip& strip);

void ForgetFonts();  // and the glyph pages; a label keeps its font

}  // namespace engine
