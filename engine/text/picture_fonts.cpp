/*
 * Provides two fonts that cut letters out of a picture. BitmapFont looks characters up in a map
 * filled from a JSON file, while StripFont computes a cell from the character's number. Both
 * ignore style and density, and their quads point to a texture that the font keeps alive through
 * its Ref.
 */
#include "engine/text/picture_fonts.h"

#include <map>

#include "engine/pictures/textures.h"
#include "engine/services/files.h"
#include "engine/services/json.h"
#include "engine/text/utf8.h"

namespace engine {
namespace {

Glyph GlyphOf(const Frame& frame, Vec2 corner) {
    return {{frame.texture.Get(), {corner.x, corner.y, frame.area.width, frame.area.height}, frame.Uv()}, {}};
}

// Two opposite corners decide for the whole rectangle. Negative sides are refused first, because
// an area at 50 with a width of -20 could have both corners inside.
bool Holds(const Texture& picture, const Rect& area) {
    const Rect whole = Rect::Of(picture.GetSize());
    return area.width >= 0 && area.height >= 0 && whole.Contains(area.At(kBottomLeft)) &&
           whole.Contains(area.At(kTopRight));
}

class BitmapFont : public Font {
public:
    // A fault is passed to Fail() and the loop goes on with the next glyph. ReadBitmapFont() asks
    // afterwards whether the file is still good.
    BitmapFont(const Ref<Texture>& picture, const Json& root)
        : m_lineHeight(root["lineHeight"].Number()), m_spacing(root["spacing"].Number()) {
        if (m_lineHeight <= 0) root["lineHeight"].Fail("must be above 0");
        for (const Json& glyph : root["glyphs"].Members()) {
            // A local view, because TakeCharacter() cuts the character off its front.
            std::string_view key = glyph.Key();
            const Rect area = glyph.Area().value_or(Rect{});
            if (CountCharacters(key) != 1) {
                glyph.Fail("must be named by one character");
            } else if (!Holds(*picture, area)) {
                glyph.Fail("must lie inside the picture");
            } else {
                m_frames[TakeCharacter(key)] = {picture, area, {}};
            }
        }
    }

    float LineHeight(const TextStyle&) const override { return m_lineHeight; }
    float Spacing() const override { return m_spacing; }

    float Advance(char32_t character, const TextStyle&) const override {
        const auto found = m_frames.find(character);
        // Two glyphs of width 10 with a spacing of -2 advance by 16. LineBreaker takes the last
        // spacing off again, which gives a width of 18.
        return found != m_frames.end() ? found->second.area.width + m_spacing : 0;
    }

    Glyph Shape(char32_t character, const TextStyle&, Vec2 pen, Vec2) override {
        const auto found = m_frames.find(character);
        if (found == m_frames.end()) return {};
        const Frame& frame = found->second;
        // A glyph of height 20 in a line of 30 is raised by 5. A glyph higher than the line gets a
        // negative offset and sticks out above and below.
        return GlyphOf(frame, pen + Vec2{0, std::floor((m_lineHeight - frame.area.height) / 2)});
    }

private:
    const float m_lineHeight;
    const float m_spacing;
    std::map<char32_t, Frame> m_frames;
};

class StripFont : public Font {
public:
    // The columns are computed from m_picture and m_cell, so these must be declared before
    // m_columns. A cell smaller than 1 on either side becomes empty, which prevents a division by
    // zero. Going through unsigned char keeps a first character above 127 from turning into a huge
    // number where char is signed.
    StripFont(Ref<Texture> picture, const GlyphStrip& strip)
        : m_picture(std::move(picture)),
          m_cell(strip.cell.width >= 1 && strip.cell.height >= 1 ? strip.cell : Size{}),
          m_first(static_cast<unsigned char>(strip.first)),
          m_columns(m_picture && m_cell.width > 0 ? static_cast<size_t>(m_picture->GetSize().width / m_cell.width)
                                                  : 0) {}

    float LineHeight(const TextStyle&) const override { return m_cell.height; }
    float Advance(char32_t, const TextStyle&) const override { return m_cell.width; }

    Glyph Shape(char32_t character, const TextStyle&, Vec2 pen, Vec2) override {
        // Must precede the subtraction, which is unsigned and would wrap round. Without a picture
        // there are no columns, so the code below neither divides by zero nor follows a null
        // picture.
        if (character < m_first || m_columns == 0) return {};
        // If the strip starts with '0' and has 4 columns, '6' lies in column 2 of row 1.
        const size_t column = (character - m_first) % m_columns;
        const size_t row = (character - m_first) / m_columns;
        const Rect area{column * m_cell.width, row * m_cell.height, m_cell.width, m_cell.height};
        return Holds(*m_picture, area) ? GlyphOf({m_picture, area, {}}, pen) : Glyph{};
    }

private:
    const Ref<Texture> m_picture;
    const Size m_cell;
    const char32_t m_first;
    const size_t m_columns;
};

}  // namespace

Ref<Font> ReadBitmapFont(const std::string& file) {
    JsonFile json(file);
    if (!json.IsGood()) return nullptr;
    const Ref<Texture> picture = LoadTexture(NameBeside(file, json.Root()["picture"].Text()));
    if (!picture) return nullptr;
    const Ref<Font> font = MakeRef<BitmapFont>(picture, json.Root());
    // Asked a second time, because the constructor may have found faults in the glyphs or the line
    // height.
    return json.IsGood() ? font : nullptr;
}

Ref<Font> MakeStripFont(Ref<Texture> picture, const GlyphStrip& strip) {
    return MakeRef<StripFont>(std::move(picture), strip);
}

}  // namespace engine
