/*
 * Measures a text at once but shapes it into textured quads only when it is drawn. A new text or
 * style goes through Measure(), which sets the size and marks the shaped quads as outdated. draw()
 * then compares edition and density, and calls Shape() if either differs. Shape() walks the same
 * lines as the measuring did, so both must treat characters alike.
 */
#include "engine/text/label.h"

#include <algorithm>

#include "engine/base/lasting.h"
#include "engine/host/screen.h"
#include "engine/render/canvas.h"
#include "engine/text/glyph_pages.h"
#include "engine/text/lines.h"
#include "engine/text/utf8.h"

namespace engine {
namespace {

// A side of the area that is 0 or less counts as not set. An area of 200 by 0 gives a width of 200
// and the height of the lines.
Size AreaOr(Size extent, const TextStyle& style) {
    return {style.area.width > 0 ? style.area.width : extent.width,
            style.area.height > 0 ? style.area.height : extent.height};
}

// Glyphs are made for whole pixels, so a text that is neither scaled nor turned is aligned to them.
Transform Snapped(Transform toWorld, Vec2 density) {
    constexpr float kUnnoticed = 1e-4f;
    const auto isNear = [](Vec2 a, Vec2 b) { return std::abs(a.x - b.x) + std::abs(a.y - b.y) < kUnnoticed; };
    if (isNear(toWorld.xAxis, {1, 0}) && isNear(toWorld.yAxis, {0, 1})) {
        // At a density of 1.5, an origin of 10.2 is pixel 15.3. It is rounded to 15 and becomes 10
        // units.
        const Vec2 pixel = toWorld.origin * density;
        toWorld.origin = {std::round(pixel.x) / density.x, std::round(pixel.y) / density.y};
    }
    return toWorld;
}

// Every change of texture costs a draw call.
void GroupByTexture(std::vector<GlyphQuad>& quads) {
    // A plain < promises no order for pointers to unrelated objects, but std::less does.
    const auto before = [](const GlyphQuad& a, const GlyphQuad& b) { return std::less<>()(a.texture, b.texture); };
    if (!std::is_sorted(quads.begin(), quads.end(), before)) std::sort(quads.begin(), quads.end(), before);
}

void DrawQuads(Canvas& canvas, Paint paint, Color color, const std::vector<GlyphQuad>& quads) {
    paint.tint = paint.tint * color;
    for (const GlyphQuad& quad : quads) canvas.Quad(paint, quad.texture, quad.area, quad.uv);
}

}  // namespace

// The font is looked up by m_style, not by the parameter, which has been moved from. This relies
// on m_style being declared before m_font.
Label::Label(std::string text, TextStyle style)
    : m_text(std::move(text)), m_style(std::move(style)), m_font(FindFont(m_style.font)) {
    SetAnchor(kMiddle);
    Measure();
}

Label::Label(std::string text, const GlyphStrip& strip)
    : m_text(std::move(text)), m_font(FindFont(strip)), m_keepsFont(true) {
    SetAnchor(kMiddle);
    Measure();
}

void Label::SetText(std::string text) {
    if (text == m_text) return;
    m_text = std::move(text);
    Measure();
}

void Label::SetStyle(TextStyle style) {
    if (!m_keepsFont && style.font != m_style.font) m_font = FindFont(style.font);
    m_style = std::move(style);
    Measure();
}

Ref<Label> Label::CopyOfText() const {
    Ref<Label> copy = create<Label>(std::string(), m_style);
    copy->m_text = m_text;
    // Replaces the font that the constructor found by name, since this label may use a strip or a
    // font that has been forgotten since. Measure() has to come after it, because the size depends
    // on the font.
    copy->m_font = m_font;
    copy->m_keepsFont = m_keepsFont;
    copy->Measure();
    return copy;
}

void Label::Measure() {
    const Size extent = ExtentOfLines(m_text, *m_font, m_style);
    m_linesHeight = extent.height;
    // Editions of the glyph pages count from 1, so 0 matches none and the next draw shapes the
    // text again.
    m_shaped.edition = 0;
    SetSize(AreaOr(extent, m_style));
}

void Label::Shape(Vec2 density) const {
    GlyphPages& pages = Lasting<GlyphPages>();
    pages.MakeRoom();
    m_shaped.outlines.clear();
    m_shaped.letters.clear();
    m_shaped.density = density;
    m_shaped.edition = pages.Edition();

    const Vec2 anchor = m_style.Anchor();
    // The pen starts at the top of the block of lines and goes down by one line before each is
    // shaped. With a height of 100, two lines of 24 and an anchor of 0.5, it starts at 26 + 48 =
    // 74, and the first line stands at 50.
    Vec2 pen{0, std::floor((Height() - m_linesHeight) * anchor.y) + m_linesHeight};
    for (LineBreaker lines(m_text, *m_font, m_style); std::optional<Line> line = lines.Next();) {
        pen = {std::floor((Width() - line->width) * anchor.x), pen.y - m_font->LineHeight(m_style)};
        while (!line->text.empty()) {
            const char32_t character = TakeCharacter(line->text);
            // LineBreaker leaves out the same characters when it adds up a line's width. Otherwise
            // aligned lines would be off.
            if (IsControl(character)) continue;
            const Glyph glyph = m_font->Shape(character, m_style, pen, density);
            if (glyph.outline.texture) m_shaped.outlines.push_back(glyph.outline);
            if (glyph.letter.texture) m_shaped.letters.push_back(glyph.letter);
            pen.x += m_font->Advance(character, m_style);
        }
    }
    GroupByTexture(m_shaped.outlines);
    GroupByTexture(m_shaped.letters);
}

void Label::draw(Canvas& canvas, const Paint& paint) const {
    const Vec2 density = PixelsPerUnit();
    // Checked at each draw, because shaping another label may have dropped the pages, and the
    // quads hold bare pointers to them.
    if (m_shaped.edition != Lasting<GlyphPages>().Edition() || m_shaped.density != density) Shape(density);

    Paint snapped = paint;
    snapped.toWorld = Snapped(paint.toWorld, density);
    // All outlines come first, so that none covers a neighbouring letter.
    DrawQuads(canvas, snapped, m_style.outlineColor, m_shaped.outlines);
    DrawQuads(canvas, snapped, m_style.color, m_shaped.letters);
}

Size MeasureText(std::string_view text, const TextStyle& style) {
    // The found font is a temporary that lives until the end of this expression, which is long
    // enough for the borrowed reference.
    return AreaOr(ExtentOfLines(text, *FindFont(style.font), style), style);
}

}  // namespace engine
