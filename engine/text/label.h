#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/text/font.h"
#include "engine/text/text_style.h"
#include "engine/tree/node.h"

namespace engine {

// A UTF-8 text with one or more lines. Anchored in its middle. Its size is correct immediately after every change.
// The style's font is an outline font, or a bitmap font (".fnt") that is drawn in its own size.
//
// An empty text has a width of 0 and the height of one line. Lines that don't fit into the area are drawn beyond it.
// A change only measures the text. Letters are rasterised for the screen's pixels when they are first drawn.
class Label : public Node {
public:
    explicit Label(std::string text = {}, TextStyle style = {});
    Label(std::string text, const GlyphStrip& strip);  // keeps the strip, whatever font a style names

    const std::string& GetText() const { return m_text; }
    void SetText(std::string text);
    const TextStyle& Style() const { return m_style; }
    void SetStyle(TextStyle style);
    Color GetColor() const override { return m_style.color.WithOpacity(255); }
    void SetColor(Color color) override { m_style.color = color.WithOpacity(m_style.color.a); }

    Ref<Label> CopyOfText() const;  // a new label with this text, style and strip

protected:
    void draw(Canvas& canvas, const Paint& paint) const override;
    void onResized() override { m_shaped.edition = 0; }

private:
    // The text as it was last drawn. It is valid for one density and one edition of the glyph pages.
    struct Shaped {
        std::vector<GlyphQuad> outlines;
        std::vector<GlyphQuad> letters;
        Vec2 density;
        uint64_t edition = 0;
    };

    void Measure();
    void Shape(Vec2 density) const;

    std::string m_text;
    TextStyle m_style;
    Ref<Font> m_font;
    bool m_keepsFont = false;
    float m_linesHeight = 0;
    mutable Shaped m_shaped;
};

// The size that a label with this text and style would have.
Size MeasureText(std::string_view text, const TextStyle& style);

}  // namespace engine
