/*
 * Draws a picture as textured quads, with texture coordinates worked out from the frame's pixel
 * area. A whole frame or a part of one takes a single quad. A sliced frame takes up to nine: each
 * axis is cut into three slices, and each row is paired with each column. Places on the canvas
 * count upwards and texture pixels count downwards, so the partial and the sliced drawing turn the
 * vertical axis over.
 */
#include "engine/pictures/frame.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace engine {
namespace {

// One of the three sections of a sliced frame along an axis: where it is drawn, and which pixels it shows.
struct Slice {
    float from;
    float to;
    float firstPixel;
    float endPixel;
};

// With 30 pixels, a centre of 10 from 10 and a room of 100, the corners stay 10 wide and the
// centre is drawn from 10 to 90. With a room of 10, the corners shrink by half to 5 each and the
// centre vanishes.
std::array<Slice, 3> SliceAxis(float pixels, float centreStart, float centreLength, float room) {
    // The clamps keep the centre within the frame and its end at or after its start.
    const float start = std::clamp(centreStart, 0.0f, pixels);
    const float end = std::clamp(centreStart + centreLength, start, pixels);
    const float corners = start + pixels - end;
    const float shrink = corners > room ? room / corners : 1;
    Slice centre{start * shrink, room - (pixels - end) * shrink, start, end};
    if (centre.to - centre.from > end - start) {
        // A stretched section ends in the middle of its outer pixels. Otherwise the filter would smear the corners into
        // it.
        centre.firstPixel = std::min(start + 0.5f, pixels - 0.5f);
        // A centre of less than one pixel would end before it starts. It then shows a single
        // point: start and end at 10 give 10.5 for both.
        centre.endPixel = std::max(end - 0.5f, centre.firstPixel);
    }
    // The outer slices use the untrimmed start and end, so the corners lose no pixels.
    return {{{0, centre.from, 0, start}, centre, {centre.to, room, end, pixels}}};
}

Rect UvOf(const Texture& texture, const Rect& pixels) {
    const Size size = texture.GetSize();
    return {pixels.x / size.width, pixels.y / size.height, pixels.width / size.width, pixels.height / size.height};
}

Rect PartOf(const Rect& whole, const Rect& shares) {
    const Vec2 corner = whole.At({shares.x, shares.y});
    return {corner.x, corner.y, whole.width * shares.width, whole.height * shares.height};
}

}  // namespace

Rect Frame::Uv() const {
    return texture ? UvOf(*texture, area) : Rect{};
}

void Frame::Draw(Canvas& canvas, const Paint& paint, const Rect& into) const {
    if (texture) canvas.Quad(paint, texture.Get(), into, Uv());
}

void Frame::DrawPart(Canvas& canvas, const Paint& paint, const Rect& into, const Rect& part) const {
    if (!texture) return;
    const Rect shown = part.Intersection({0, 0, 1, 1});
    // The lower quarter, {0, 0, 1, 0.25}, becomes {0, 0.75, 1, 0.25}, which is the last quarter of
    // the pixels counted from the top.
    const Rect fromTop{shown.x, 1 - shown.Top(), shown.width, shown.height};
    canvas.Quad(paint, texture.Get(), PartOf(into, shown), PartOf(Uv(), fromTop));
}

void Frame::DrawSliced(Canvas& canvas, const Paint& paint, const Rect& into) const {
    if (!texture || into.width <= 0 || into.height <= 0) return;
    // Whole pixels keep the cuts between pixels: a width of 32 gives corners of 10 and a middle of
    // 12.
    const Vec2 third{std::floor(area.width / 3), std::floor(area.height / 3)};
    const Rect stretched = centre.value_or(Rect{third.x, third.y, area.width - 2 * third.x, area.height - 2 * third.y});
    const auto columns = SliceAxis(area.width, stretched.x, stretched.width, into.width);
    for (const Slice& row : SliceAxis(area.height, stretched.y, stretched.height, into.height)) {
        for (const Slice& column : columns) {
            if (column.to <= column.from || row.to <= row.from) continue;
            // Rows are measured from the top, so each is taken down from the upper edge of the
            // target.
            const Rect place{into.x + column.from, into.Top() - row.to, column.to - column.from, row.to - row.from};
            const Rect pixels{area.x + column.firstPixel, area.y + row.firstPixel, column.endPixel - column.firstPixel,
                              row.endPixel - row.firstPixel};
            canvas.Quad(paint, texture.Get(), place, UvOf(*texture, pixels));
        }
    }
}

}  // namespace engine
