/*
 * Draws the share of a frame that the gauge's percentage gives. The straight kinds cut one
 * rectangle from the picture, and the round kinds draw a fan of triangles from the middle to
 * points on the picture's edge. The percentage is read at each draw, so no shape is stored.
 */
#include "engine/pictures/progress.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "engine/pictures/sheets.h"

namespace engine {
namespace {

// The point where the hand of a clock meets the edge of the picture, in shares of its size.
Vec2 EdgeAt(float degrees) {
    // Sine for x and cosine for y put 0 degrees at the top and let positive angles run clockwise.
    // Dividing by the longer component stretches the hand to the edge: 45 degrees gives (1, 1),
    // the top right corner.
    const Vec2 hand{std::sin(degrees * kRadiansPerDegree), std::cos(degrees * kRadiansPerDegree)};
    return kMiddle + hand * (0.5f / std::max(std::abs(hand.x), std::abs(hand.y)));
}

}  // namespace

Progress::Progress(std::string_view frameName, Fill fill) : m_fill(fill) {
    SetAnchor(kMiddle);
    SetFrame(frameName);
}

Ref<Progress> Progress::FromFrame(std::string_view name, Fill fill) {
    return FindFrame(name) ? create<Progress>(name, fill) : nullptr;
}

bool Progress::SetFrame(std::string_view name) {
    Frame frame = FindFrame(name);
    if (!frame) return false;
    m_frame = std::move(frame);
    // The parts are drawn at the frame's size, so the node has to take it over.
    SetSize(m_frame.GetSize());
    return true;
}

void Progress::draw(Canvas& canvas, const Paint& paint) const {
    if (!m_frame || Percent() == 0) return;
    const float share = Percent() / kFull;
    const auto drawPart = [&](const Rect& part) { m_frame.DrawPart(canvas, paint, Rect::Of(m_frame.GetSize()), part); };
    switch (m_fill) {
        case Fill::kFromLeft:
            return drawPart({0, 0, share, 1});
        case Fill::kFromRight:
            return drawPart({1 - share, 0, share, 1});
        case Fill::kFromBottom:
            return drawPart({0, 0, 1, share});
        case Fill::kFromTop:
            return drawPart({0, 1 - share, 1, share});
        case Fill::kClockwise:
        case Fill::kAnticlockwise:
            return DrawSector(canvas, paint, share);
    }
}

void Progress::DrawSector(Canvas& canvas, const Paint& paint, float share) const {
    constexpr float kBends[] = {0, 45, 135, 225, 315};  // the top, then the picture's corners
    const float sweep = share * 360;
    const float sense = m_fill == Fill::kClockwise ? 1 : -1;

    // Room for the middle, all bends and the end of the sweep.
    Corner fan[std::size(kBends) + 2];
    size_t count = 0;
    // The same share serves the place and the texture, but texture coordinates count from the top.
    const auto add = [&](Vec2 at) { fan[count++] = {m_frame.GetSize().At(at), m_frame.Uv().At({at.x, 1 - at.y})}; };
    add(kMiddle);
    for (const float bend : kBends) {
        // Half a turn clockwise has a sweep of 180: it takes the top and the two right corners,
        // then ends at the middle of the lower edge. A bend equal to the sweep is left to the last
        // point, so it isn't added twice.
        if (bend < sweep) add(EdgeAt(bend * sense));
    }
    add(EdgeAt(sweep * sense));
    canvas.Fan(paint, m_frame.texture.Get(), fan, count);
}

}  // namespace engine
