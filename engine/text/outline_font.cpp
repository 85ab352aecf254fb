#include "engine/text/outline_font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_ADVANCES_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

#include <algorithm>
#include <memory>

#include "engine/base/lasting.h"
#include "engine/services/files.h"
#include "engine/text/glyph_pages.h"
#include "qo_lib/log.h"

namespace engine {
namespace {

// In shares of the font size. The line height of Chinese fonts is much larger than our windows allow, so it isn't used.
constexpr float kLineHeight = 1.2f;
constexpr float kLetterMiddle = 0.375f;  // above the baseline, for Chinese characters and Latin capitals alike
constexpr float kWidestOutline = 0.25f;

constexpr float kLargestSize = 512;
constexpr float kLargestRaster = 256;  // pixels; a larger glyph is stretched
constexpr int kWildestGlyph = 1024;    // pixels; a damaged font may ask for gigabytes
constexpr float kSubpixels = 64;       // FreeType's unit
// Narrow letters on whole pixels would have visibly uneven gaps. There are only a few, so each is rasterised at several
// offsets.
constexpr float kShiftsOfNarrowLetters = 4;

struct FreeType {
    FreeType() {
        if (FT_Init_FreeType(&library) == 0) FT_Stroker_New(library, &stroker);
    }

    FT_Library library = nullptr;
    FT_Stroker stroker = nullptr;
    int fontsOpened = 0;
};

using Face = std::unique_ptr<FT_FaceRec, decltype(&FT_Done_Face)>;

// A width or size from outside, which may be anything, even not-a-number.
float Within(float value, float largest) {
    return value > 0 ? std::min(value, largest) : 0;
}

float SizeOf(const TextStyle& style) {
    return Within(style.size, kLargestSize);
}

int InSubpixels(float pixels) {
    return static_cast<int>(std::lround(pixels * kSubpixels));
}

// A glyph as FreeType holds it: first as curves, then as pixels.
class Drawing {
public:
    // The curves of the glyph that the face has loaded, widened by the outline if there is one.
    Drawing(FT_Face face, int outline) {
        if (FT_Get_Glyph(face->glyph, &m_glyph) != 0) return;
        if (const FT_Stroker stroker = Lasting<FreeType>().stroker; stroker && outline > 0) {
            FT_Stroker_Set(stroker, outline, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
            if (FT_Glyph_StrokeBorder(&m_glyph, stroker, /*inside=*/false, /*destroy=*/true) != 0) return;
        }
        if (FT_Glyph_To_Bitmap(&m_glyph, FT_RENDER_MODE_NORMAL, nullptr, /*destroy=*/true) != 0) return;
        const auto& drawn = *reinterpret_cast<FT_BitmapGlyph>(m_glyph);
        m_bitmap = drawn.bitmap;
        m_left = drawn.left;
        m_top = drawn.top;
    }
    ~Drawing() { FT_Done_Glyph(m_glyph); }
    Drawing(const Drawing&) = delete;
    Drawing& operator=(const Drawing&) = delete;

    // Draws the glyph in white, with a transparent pixel all round for soft edges when it is scaled. The part that the
    // other drawing covers is left out, so that no dark letter shows through a fading one. The soft edge of the other
    // drawing isn't left out, because the background would show there as a seam.
    Image Picture(const Drawing* cover = nullptr) const {
        if (m_bitmap.width == 0 || m_bitmap.rows == 0) return {};
        Image picture(static_cast<int>(m_bitmap.width) + 2, static_cast<int>(m_bitmap.rows) + 2);
        for (int row = 0; row < picture.height; ++row) {
            for (int column = 0; column < picture.width; ++column) {
                const int x = m_left - 1 + column, y = m_top - row;
                const uint8_t covered = cover ? cover->CoverageAt(x, y) : 0;
                const uint8_t squared = Modulate(covered, covered);
                const uint8_t opacity = Modulate(CoverageAt(x, y), 255 - Modulate(squared, squared));
                picture.At(column, row) = kWhite.WithOpacity(opacity);
            }
        }
        return picture;
    }
    Vec2 LowerLeft() const { return {m_left - 1.0f, m_top - 1.0f - m_bitmap.rows}; }  // within that picture

private:
    // The opacity of the pixel whose lower left corner lies there, counted from the glyph's origin.
    uint8_t CoverageAt(int x, int y) const {
        const unsigned column = x - m_left, row = m_top - 1 - y;
        return column < m_bitmap.width && row < m_bitmap.rows ? m_bitmap.buffer[row * m_bitmap.pitch + column] : 0;
    }

    FT_Glyph m_glyph = nullptr;
    FT_Bitmap m_bitmap{};
    int m_left = 0;
    int m_top = 0;
};

class OutlineFont : public Font {
public:
    explicit OutlineFont(Face face) : m_face(std::move(face)) {}

    float LineHeight(const TextStyle& style) const override { return std::round(SizeOf(style) * kLineHeight); }

    float Advance(char32_t character, const TextStyle& style) const override {
        FT_Fixed advance = 0;
        FT_Get_Advance(m_face.get(), FT_Get_Char_Index(m_face.get(), character), FT_LOAD_NO_SCALE, &advance);
        return SizeOf(style) * advance / m_face->units_per_EM;
    }

    Glyph Shape(char32_t character, const TextStyle& style, Vec2 pen, Vec2 density) override {
        const float size = SizeOf(style);
        const float em = size * std::max(density.x, density.y);
        if (!(size * std::min(density.x, density.y) >= 1)) return {};
        if (em > kLargestRaster) density = density * (kLargestRaster / em);

        const float shifts = Advance(character, style) < size ? kShiftsOfNarrowLetters : 1;
        const float x = std::round(pen.x * density.x * shifts) / shifts;
        const float baseline = pen.y + LineHeight(style) / 2 - size * kLetterMiddle;
        const Vec2 origin{std::floor(x), std::round(baseline * density.y)};

        // Characters that the font lacks all look the same and share one glyph.
        GlyphKey key{FT_Get_Char_Index(m_face.get(), character), m_number, InSubpixels(size * density.x),
                     InSubpixels(size * density.y), InSubpixels(x - origin.x)};
        const Transform toLabel = Transform::Of({}, 0, {1 / density.x, 1 / density.y}, -origin);
        const auto placed = [&](GlyphQuad quad) {
            quad.area = toLabel.Apply(quad.area);
            return quad;
        };

        Glyph glyph;
        glyph.letter = placed(Rasterised(key));
        key.outline = InSubpixels(Within(style.outline, size * kWidestOutline) * (density.x + density.y) / 2);
        if (key.outline > 0) glyph.outline = placed(Rasterised(key));
        return glyph;
    }

private:
    const GlyphQuad& Rasterised(const GlyphKey& key) {
        GlyphPages& pages = Lasting<GlyphPages>();
        if (const GlyphQuad* known = pages.Find(key)) return *known;
        if (!Load(key)) return pages.Add(key, {}, {});

        const Drawing letter(m_face.get(), 0);
        if (key.outline == 0) return pages.Add(key, letter.Picture(), letter.LowerLeft());
        const Drawing outline(m_face.get(), key.outline);
        return pages.Add(key, outline.Picture(&letter), outline.LowerLeft());
    }

    bool Load(const GlyphKey& key) {
        if (FT_Set_Char_Size(m_face.get(), key.emWidth, key.emHeight, 0, 0) != 0) return false;
        // Light hinting only moves edges up and down, so widths stay as they were measured.
        if (FT_Load_Glyph(m_face.get(), key.index, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) != 0) return false;
        FT_Outline_Translate(&m_face->glyph->outline, key.shift, 0);
        FT_BBox box{};
        FT_Outline_Get_CBox(&m_face->glyph->outline, &box);
        return m_face->glyph->format == FT_GLYPH_FORMAT_OUTLINE &&
               std::max(box.xMax - box.xMin, box.yMax - box.yMin) <= InSubpixels(kWildestGlyph);
    }

    const Face m_face;
    const int m_number = ++Lasting<FreeType>().fontsOpened;
};

}  // namespace

Ref<Font> OpenOutlineFont(const std::string& file) {
    FT_Face opened = nullptr;
    FT_New_Face(Lasting<FreeType>().library, FullPath(file).c_str(), 0, &opened);
    Face face(opened, FT_Done_Face);
    if (!face || !FT_IS_SCALABLE(face) || face->units_per_EM == 0) {
        qo_lib::qoLog().Error("%s: cannot be opened as a font", file.c_str());
        return nullptr;
    }
    return MakeRef<OutlineFont>(std::move(face));
}

}  // namespace engine
