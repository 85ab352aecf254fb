/*
 * Derives styles from a given one: each maker changes a copy, so calls can be chained. Anchor()
 * turns the alignment into shares of the free room.
 */
#include "engine/text/text_style.h"

namespace engine {

TextStyle TextStyle::Outlined(Color around, float width) const {
    TextStyle style = *this;
    style.outlineColor = around;
    style.outline = width;
    return style;
}

TextStyle TextStyle::Wrapped(float width, float height) const {
    TextStyle style = *this;
    style.area = {width, height};
    return style;
}

TextStyle TextStyle::Aligned(Align across, VerticalAlign down) const {
    TextStyle style = *this;
    style.align = across;
    style.verticalAlign = down;
    return style;
}

Vec2 TextStyle::Anchor() const {
    // Indexed by the values of the enums, whose order must match. The shares down fall from 1 to 0
    // because y counts upwards.
    constexpr float kAcross[] = {0, 0.5f, 1};
    constexpr float kDown[] = {1, 0.5f, 0};
    return {kAcross[static_cast<int>(align)], kDown[static_cast<int>(verticalAlign)]};
}

}  // namespace engine
