#pragma once

#include <cstdint>
#include <map>
#include <tuple>
#include <vector>

#include "engine/text/font.h"

namespace engine {

// All that decides a rasterised glyph's pixels. Lengths are in 64ths of a pixel.
struct GlyphKey {
    unsigned index = 0;  // in its font
    int font = 0;
    int emWidth = 0;
    int emHeight = 0;
    int shift = 0;    // to the right of a whole pixel
    int outline = 0;  // 0: the letter itself

    auto Tied() const { return std::tie(index, font, emWidth, emHeight, shift, outline); }
    bool operator<(const GlyphKey& other) const { return Tied() < other.Tied(); }
};

// The textures on which all outline fonts keep their rasterised glyphs, so that texts are drawn in few calls.
//
// It alone owns the pages. When there are too many it drops them all and a new edition begins; a label that sees so
// shapes its text again before it draws. So the pages soon hold only what is shown, and a hidden label keeps none.
class GlyphPages {
public:
    // A quad's area is in pixels from the glyph's origin on the baseline. It is good until the edition changes.
    const GlyphQuad* Find(const GlyphKey& key) const;
    const GlyphQuad& Add(const GlyphKey& key, const Image& picture, Vec2 lowerLeft);

    void MakeRoom();  // before a text is shaped, as it may begin a new edition
    void Clear();
    uint64_t Edition() const { return m_edition; }
    size_t PageCount() const { return m_pages.size(); }

private:
    static constexpr size_t kUsualPages = 4;

    // A row of glyphs of about the same height.
    struct Shelf {
        Texture* page;
        int top;
        int height;
        int filled;
    };

    Shelf& ShelfFor(const Image& picture);

    std::map<GlyphKey, GlyphQuad> m_glyphs;
    std::vector<Ref<Texture>> m_pages;
    std::vector<Shelf> m_shelves;
    size_t m_allowedPages = kUsualPages;
    uint64_t m_edition = 1;
    uint64_t m_refilledByFrame = 0;  // by which all that is shown is back after the pages were dropped
};

}  // namespace engine
