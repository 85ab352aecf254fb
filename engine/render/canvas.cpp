/*
 * Turns quads and fans into indexed triangles, grouped into batches that can each be drawn with
 * one call. After Begin has emptied the lists, each shape is measured by SeenArea and dropped when
 * nothing of it can be seen. Append then writes its corners, already in world coordinates, to the
 * batch that BatchFor picks. Only the last batch can grow, which keeps the drawing order.
 */
#include "engine/render/canvas.h"

#include <iterator>
#include <limits>

namespace engine {
namespace {

// The highest index in a full batch is 65534, so it fits in 16 bits.
constexpr size_t kVerticesInBatch = std::numeric_limits<uint16_t>::max();

// Reading one more texture for this many pixels costs about as much as another draw call.
constexpr float kPixelsOfADrawCall = 100000;

// The texture's place among the textures of the batch, or their count when it isn't there.
size_t UnitOf(const Canvas::Batch& batch, const Texture* texture) {
    size_t unit = 0;
    while (unit < batch.textureCount && batch.textures[unit] != texture) ++unit;
    return unit;
}

// Simple GPUs read all textures of a draw call for each of its pixels. So small pictures share draw calls, and a large
// picture gets its own.
bool MayJoin(const Canvas::Batch& batch, const Texture* texture, float area) {
    // A batch that began without a texture has null here, so only shapes without one can join it.
    if (batch.material) return batch.textures[0] == texture;
    const size_t unit = texture ? UnitOf(batch, texture) : 0;
    if (unit == Canvas::kTextureUnits) return false;
    const bool isNew = texture && unit == batch.textureCount;
    const size_t others = batch.textureCount - (texture && !isNew ? 1 : 0);
    // A new texture is also read for the area already in the batch. With one texture over 60000
    // pixels, a new one of 30000 costs 60000 + 30000 = 90000 and joins; one of 50000 costs 110000
    // and starts another batch.
    const float readsMore = (isNew ? batch.area : 0) + area * static_cast<float>(others);
    return readsMore <= kPixelsOfADrawCall;
}

uint8_t TakeUnit(Canvas::Batch& batch, const Texture* texture) {
    if (!texture) return 0;
    const size_t unit = UnitOf(batch, texture);
    if (unit == batch.textureCount) batch.textures[batch.textureCount++] = texture;
    return static_cast<uint8_t>(unit + 1);
}

}  // namespace

void Canvas::Begin(Size screen) {
    m_screen = Rect::Of(screen);
    m_clips.clear();
    m_vertices.clear();
    m_indices.clear();
    m_batches.clear();
}

void Canvas::Quad(const Paint& paint, const Texture* texture, const Rect& area, const Rect& uv) {
    const float seen = SeenArea(paint, area);
    if (seen <= 0) return;
    const Corner corners[] = {{area.At(kBottomLeft), {uv.x, uv.y + uv.height}},
                              {area.At(kBottomRight), {uv.x + uv.width, uv.y + uv.height}},
                              {area.At(kTopRight), {uv.x + uv.width, uv.y}},
                              {area.At(kTopLeft), {uv.x, uv.y}}};
    Append(paint, texture, corners, std::size(corners), seen);
}

void Canvas::Fan(const Paint& paint, const Texture* texture, const Corner* corners, size_t count) {
    // A fan can't be split between batches, so one that is too long for an empty batch is dropped.
    if (count < 3 || count > kVerticesInBatch) return;
    Rect area{corners[0].position.x, corners[0].position.y};
    for (size_t i = 1; i < count; ++i) area = area.Union({corners[i].position.x, corners[i].position.y});
    if (const float seen = SeenArea(paint, area); seen > 0) Append(paint, texture, corners, count, seen);
}

void Canvas::PushClip(const Rect& world) {
    m_clips.push_back(Clip().Intersection(world));
}

void Canvas::PopClip() {
    if (!m_clips.empty()) m_clips.pop_back();
}

float Canvas::SeenArea(const Paint& paint, const Rect& area) const {
    // With a material, a transparent tint is no reason to skip the shape, as its shader decides
    // what the tint does.
    if (!paint.material && paint.tint.a == 0) return 0;
    // The material may move the corners anywhere on the screen.
    if (paint.material && paint.material->MovesCorners()) return m_screen.width * m_screen.height;
    const Rect box = paint.toWorld.Apply(area);
    if (!std::isfinite(box.Right() + box.Top())) return 0;  // every driver would draw something different
    const Rect seen = Clip().Intersection(box);
    return seen.width * seen.height;
}

void Canvas::Append(const Paint& paint, const Texture* texture, const Corner* corners, size_t count, float seenArea) {
    Batch& batch = BatchFor(paint.material, texture, count, seenArea);
    batch.area += seenArea;
    const Style style{TakeUnit(batch, texture), paint.grey, paint.glows};
    const Color color = Premultiplied(paint.tint);

    // Taken before the corners are added, so it is the index of the first one within the batch. A
    // quad after four vertices has hub 4 and gives the triangles 4, 5, 6 and 4, 6, 7.
    const size_t hub = m_vertices.size() - batch.firstVertex;
    for (size_t i = 0; i < count; ++i) {
        m_vertices.push_back({paint.toWorld.Apply(corners[i].position), corners[i].uv, color, style});
    }
    for (size_t i = 2; i < count; ++i) {
        for (const size_t index : {hub, hub + i - 1, hub + i}) m_indices.push_back(static_cast<uint16_t>(index));
    }
    batch.indexCount = m_indices.size() - batch.firstIndex;
}

Canvas::Batch& Canvas::BatchFor(const Material* material, const Texture* texture, size_t vertexCount, float area) {
    if (!m_batches.empty()) {
        Batch& last = m_batches.back();
        const bool hasRoom = m_vertices.size() - last.firstVertex + vertexCount <= kVerticesInBatch;
        // An earlier batch is not considered even if it matches, because the shape would then be
        // drawn beneath everything that came after that batch.
        if (hasRoom && last.material == material && last.clip == Clip() && MayJoin(last, texture, area)) return last;
    }
    return m_batches.emplace_back(Batch{Clip(), material, {}, 0, 0, m_vertices.size(), m_indices.size(), 0});
}

}  // namespace engine
