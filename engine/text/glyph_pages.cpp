/*
 * Packs rasterised glyphs into square textures, in rows that fill from left to right. Add() gets a
 * place from ShelfFor(), writes the pixels there and remembers the quad for Find(). Glyphs aren't
 * removed singly: Clear() drops all pages and quads and raises the edition, which tells holders of
 * old quads to fetch new ones.
 */
#include "engine/text/glyph_pages.h"

#include <algorithm>

#include "engine/pictures/frame.h"
#include "engine/tree/clock.h"

namespace engine {
namespace {

constexpr int kPageSide = 1024;
constexpr int kShelfStep = 4;

}  // namespace

const GlyphQuad* GlyphPages::Find(const GlyphKey& key) const {
    const auto found = m_glyphs.find(key);
    return found != m_glyphs.end() ? &found->second : nullptr;
}

const GlyphQuad& GlyphPages::Add(const GlyphKey& key, const Image& picture, Vec2 lowerLeft) {
    // An empty or oversized picture leaves a quad without a texture in the map, so Find() knows it
    // and it isn't rasterised again.
    GlyphQuad& quad = m_glyphs[key];
    if (picture.IsEmpty() || std::max(picture.width, picture.height) > kPageSide) return quad;

    Shelf& shelf = ShelfFor(picture);
    const Rect onPage{static_cast<float>(shelf.filled), static_cast<float>(shelf.top),
                      static_cast<float>(picture.width), static_cast<float>(picture.height)};
    shelf.page->Write(shelf.filled, shelf.top, picture);
    shelf.filled += picture.width;
    quad = {shelf.page, {lowerLeft.x, lowerLeft.y, onPage.width, onPage.height}, Frame{shelf.page, onPage, {}}.Uv()};
    return quad;
}

GlyphPages::Shelf& GlyphPages::ShelfFor(const Image& picture) {
    // Rounded up to a multiple of 4, so pictures 21 to 24 pixels high share shelves of 24.
    const int height = (picture.height + kShelfStep - 1) / kShelfStep * kShelfStep;
    for (Shelf& shelf : m_shelves) {
        if (shelf.height == height && shelf.filled + picture.width <= kPageSide) return shelf;
    }

    int top = m_shelves.empty() ? kPageSide : m_shelves.back().top + m_shelves.back().height;
    if (top + height > kPageSide) {
        m_pages.push_back(MakeRef<Texture>(Image(kPageSide, kPageSide)));
        top = 0;
        // A screen that needs many pages gets them. Otherwise they would be dropped and filled again in every frame.
        if (FrameCount() < m_refilledByFrame) m_allowedPages = std::max(kUsualPages, 2 * m_pages.size());
    }
    return m_shelves.emplace_back(Shelf{m_pages.back().Get(), top, height, 0});
}

void GlyphPages::MakeRoom() {
    if (m_pages.size() <= m_allowedPages) return;
    Clear();
    // Has to follow Clear(), which resets this field and the page limit.
    m_refilledByFrame = FrameCount() + 2;
}

void GlyphPages::Clear() {
    // The assignment below resets the edition too. If a number came back, labels would go on using
    // quads of dropped pages.
    const uint64_t next = m_edition + 1;
    *this = {};
    m_edition = next;
}

}  // namespace engine
