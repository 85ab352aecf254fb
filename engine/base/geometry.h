#pragma once

#include <cmath>

// Points, sizes and rectangles in design units: x to the right, y upwards, angles in degrees clockwise.
namespace engine {

constexpr float kRadiansPerDegree = 3.14159265358979f / 180;

struct Vec2 {
    float x = 0;
    float y = 0;

    float Length() const { return std::hypot(x, y); }
};

constexpr Vec2 operator+(Vec2 a, Vec2 b) {
    return {a.x + b.x, a.y + b.y};
}
constexpr Vec2 operator-(Vec2 a, Vec2 b) {
    return {a.x - b.x, a.y - b.y};
}
constexpr Vec2 operator-(Vec2 a) {
    return {-a.x, -a.y};
}
constexpr Vec2 operator*(Vec2 a, float factor) {
    return {a.x * factor, a.y * factor};
}
constexpr Vec2 operator*(Vec2 a, Vec2 b) {
    return {a.x * b.x, a.y * b.y};
}
constexpr bool operator==(Vec2 a, Vec2 b) {
    return a.x == b.x && a.y == b.y;
}
constexpr bool operator!=(Vec2 a, Vec2 b) {
    return !(a == b);
}

// Interpolates: a share of 0 gives the first value, a share of 1 the second.
template <class T>
constexpr T Mix(T from, T to, float share) {
    return from + (to - from) * share;
}

// Anchors: the point of a node that stands at its position, as shares of the node's size.
constexpr Vec2 kBottomLeft{0, 0}, kBottom{0.5f, 0}, kBottomRight{1, 0};
constexpr Vec2 kLeft{0, 0.5f}, kMiddle{0.5f, 0.5f}, kRight{1, 0.5f};
constexpr Vec2 kTopLeft{0, 1}, kTop{0.5f, 1}, kTopRight{1, 1};

struct Size {
    float width = 0;
    float height = 0;

    constexpr Vec2 At(Vec2 anchor) const { return {width * anchor.x, height * anchor.y}; }
    constexpr Vec2 Middle() const { return At(kMiddle); }
};

constexpr bool operator==(Size a, Size b) {
    return a.width == b.width && a.height == b.height;
}
constexpr bool operator!=(Size a, Size b) {
    return !(a == b);
}

// x and y are the corner with the smallest coordinates.
struct Rect {
    float x = 0;
    float y = 0;
    float width = 0;
    float height = 0;

    static constexpr Rect Of(Size size) { return {0, 0, size.width, size.height}; }

    constexpr float Right() const { return x + width; }
    constexpr float Top() const { return y + height; }
    constexpr Size GetSize() const { return {width, height}; }
    constexpr Vec2 At(Vec2 anchor) const { return Vec2{x, y} + GetSize().At(anchor); }
    constexpr bool Contains(Vec2 point) const {
        return point.x >= x && point.x <= Right() && point.y >= y && point.y <= Top();
    }
    constexpr Rect Grown(float margin) const {
        return {x - margin, y - margin, width + 2 * margin, height + 2 * margin};
    }
    Rect Intersection(const Rect& other) const;  // empty when the two lie apart
    Rect Union(const Rect& other) const;
};

constexpr bool operator==(const Rect& a, const Rect& b) {
    return a.x == b.x && a.y == b.y && a.GetSize() == b.GetSize();
}

// An affine map from one space into another, given by where the two axes and the origin land.
struct Transform {
    Vec2 xAxis{1, 0};
    Vec2 yAxis{0, 1};
    Vec2 origin;

    // Scales about the pivot, then turns about it, then moves the pivot to the position.
    static Transform Of(Vec2 position, float degrees, Vec2 scale, Vec2 pivot = {});

    constexpr Vec2 Direction(Vec2 v) const { return xAxis * v.x + yAxis * v.y; }
    constexpr Vec2 Apply(Vec2 point) const { return Direction(point) + origin; }
    Rect Apply(const Rect& area) const;  // the upright box around the mapped area
    // A scale of 0 has no inverse: every point then maps to not-a-number, which no rectangle contains.
    Transform Inverse() const;
};

// First the inner map, then the outer.
constexpr Transform operator*(const Transform& outer, const Transform& inner) {
    return {outer.Direction(inner.xAxis), outer.Direction(inner.yAxis), outer.Apply(inner.origin)};
}

}  // namespace engine
