/*
 * Works out overlaps and unions of rectangles, and builds, applies and inverts affine maps,
 * leaving the operands unchanged.
 */
#include "engine/base/geometry.h"

#include <algorithm>
#include <limits>

namespace engine {

Rect Rect::Intersection(const Rect& other) const {
    const float left = std::max(x, other.x);
    const float bottom = std::max(y, other.y);
    // Where the two lie apart the difference is negative and becomes 0: spans 0 to 2 and 5 to 6
    // give 2 - 5 = -3.
    return {left, bottom, std::max(0.0f, std::min(Right(), other.Right()) - left),
            std::max(0.0f, std::min(Top(), other.Top()) - bottom)};
}

Rect Rect::Union(const Rect& other) const {
    const float left = std::min(x, other.x);
    const float bottom = std::min(y, other.y);
    return {left, bottom, std::max(Right(), other.Right()) - left, std::max(Top(), other.Top()) - bottom};
}

Transform Transform::Of(Vec2 position, float degrees, Vec2 scale, Vec2 pivot) {
    Transform map{{scale.x, 0}, {0, scale.y}, {}};
    if (degrees != 0) {
        const float sine = std::sin(degrees * kRadiansPerDegree);
        const float cosine = std::cos(degrees * kRadiansPerDegree);
        // At 90 degrees the x axis lands on {0, -1} and the y axis on {1, 0}.
        map.xAxis = Vec2{cosine, -sine} * scale.x;
        map.yAxis = Vec2{sine, cosine} * scale.y;
    }
    // This needs the finished axes, so that Apply(pivot) gives the position.
    map.origin = position - map.Direction(pivot);
    return map;
}

Rect Transform::Apply(const Rect& area) const {
    const Vec2 corner = Apply(Vec2{area.x, area.y});
    const Vec2 across = xAxis * area.width;
    const Vec2 up = yAxis * area.height;
    // Negative parts of both edges move the corner, and absolute values add up to the size. A 2 by
    // 1 area turned by 90 degrees has the edges {0, -2} and {1, 0}: its box starts 2 lower and is
    // 1 by 2.
    return {corner.x + std::min(across.x, 0.0f) + std::min(up.x, 0.0f),
            corner.y + std::min(across.y, 0.0f) + std::min(up.y, 0.0f), std::abs(across.x) + std::abs(up.x),
            std::abs(across.y) + std::abs(up.y)};
}

Transform Transform::Inverse() const {
    const float area = xAxis.x * yAxis.y - xAxis.y * yAxis.x;
    const float factor = area != 0 ? 1 / area : std::numeric_limits<float>::quiet_NaN();
    Transform inverse{Vec2{yAxis.y, -xAxis.y} * factor, Vec2{-yAxis.x, xAxis.x} * factor, {}};
    inverse.origin = -inverse.Direction(origin);
    return inverse;
}

}  // namespace engine
