#pragma once

#include <cstdint>
#include <map>
#include <tuple>
#include <vector>

#include "engine/text/font.h"

namespace engine {

// Everything that determines the pixels of a rasterised glyph. Lengths are in 64ths of a pixel.
struct GlyphKey {
    unsigned index = 0;  // the number in its font
    int font = 0;
    int emWidth = 0;
    int emHeight = 0;
    int shift = 0;    // offset to the right of a whole pixel
    int outline = 0;  // 0 for the letter itself

    auto Tied() const { return std::tie(index, font, emWidth, emHeight, shift, outline); }
    bool operator<(const GlyphKey& other) const { return Tied() < other.Tied(); }
};

// The textures that hold the rasterised glyphs of all outline fonts, so that texts are drawn in few calls.
//
// This class owns the pages. When there are too many, it drops all of them and starts a new edition. A label that
// notices a new edition shapes its text again before it is drawn. So the pages soon hold only visible texts, and hidden
// labels need no room.
class GlyphPages {
public:
    // A quad's area is in pixels from the glyph's origin on the baseline. It is valid until the edition changes.
    const GlyphQuad* Find(const GlyphKey& key) const;
    const GlyphQuad& Add(const GlyphKey& key, const Image& picture, Vec2 lowerLeft);

    void MakeRoom();  // call it before shaping a text, because it may start a new edition
    void Clear();
    uint64_t Edition() const { return m_edition; }
    size_t PageCount() const { return m_pages.size(); }

private:
    static constexpr size_t kUsualPages = 4;

    // A row of glyphs with about the same height.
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
    uint64_t m_refilledByFrame = 0;  // the frame by which everything visible is back after the pages were dropped
};

}  // namespace engine
