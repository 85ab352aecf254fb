#pragma once

#include <cstdint>

namespace engine {

// A colour with separate opacity (not premultiplied): {255, 0, 0} is an opaque red.
struct Color {
    uint8_t r = 255;
    uint8_t g = 255;
    uint8_t b = 255;
    uint8_t a = 255;

    constexpr Color WithOpacity(uint8_t opacity) const { return {r, g, b, opacity}; }
};

constexpr Color kWhite{255, 255, 255}, kBlack{0, 0, 0}, kTransparent{0, 0, 0, 0};

constexpr bool operator==(Color x, Color y) {
    return x.r == y.r && x.g == y.g && x.b == y.b && x.a == y.a;
}
constexpr bool operator!=(Color x, Color y) {
    return !(x == y);
}

// Multiplies two bytes that each stand for a share from 0 to 1.
constexpr uint8_t Modulate(uint8_t x, uint8_t y) {
    return static_cast<uint8_t>((x * y + 127) / 255);
}

// One colour tinted by another.
constexpr Color operator*(Color x, Color y) {
    return {Modulate(x.r, y.r), Modulate(x.g, y.g), Modulate(x.b, y.b), Modulate(x.a, y.a)};
}

// Colours with premultiplied opacity, the form in which they are filtered and blended.
constexpr Color Premultiplied(Color c) {
    return {Modulate(c.r, c.a), Modulate(c.g, c.a), Modulate(c.b, c.a), c.a};
}

}  // namespace engine
