/*
 * Keeps the pixel size and the optional design size in one lasting Screen, from which the other
 * values are worked out on each call.
 */
#include "engine/host/screen.h"

#include <optional>

#include "engine/base/lasting.h"

namespace engine {
namespace {

struct Screen {
    Size pixels{1, 1};
    std::optional<Size> design;
};

bool HasArea(Size size) {
    // NaN fails the comparisons, and an area that overflows to infinity fails the last test, so
    // PixelsPerUnit never divides by zero.
    return size.width > 0 && size.height > 0 && std::isfinite(size.width * size.height);
}

}  // namespace

Size ScreenSize() {
    return Lasting<Screen>().design.value_or(ScreenPixels());
}

Vec2 ScreenMiddle() {
    return ScreenSize().Middle();
}

Size ScreenPixels() {
    return Lasting<Screen>().pixels;
}

Vec2 PixelsPerUnit() {
    return {ScreenPixels().width / ScreenSize().width, ScreenPixels().height / ScreenSize().height};
}

void SetDesignSize(Size size) {
    if (HasArea(size)) Lasting<Screen>().design = size;
}

void SetScreenPixels(Size pixels) {
    if (HasArea(pixels)) Lasting<Screen>().pixels = pixels;
}

void ResetScreen() {
    Lasting<Screen>() = {};
}

}  // namespace engine
