#pragma once

#include <optional>

#include "engine/base/geometry.h"

namespace engine {

// A node's place in its parent, as one value: At(200, 40).Anchor(kLeft).Z(2).Tag(7). Anything that isn't named stays
// unchanged.
struct Placement {
    Vec2 position;
    std::optional<Vec2> anchor;
    std::optional<Vec2> scale;
    std::optional<int> z;
    std::optional<int> tag;

    Placement Anchor(Vec2 value) const { return {position, value, scale, z, tag}; }
    Placement Scale(float x, float y) const { return {position, anchor, Vec2{x, y}, z, tag}; }
    Placement Scale(float both) const { return Scale(both, both); }
    Placement Z(int value) const { return {position, anchor, scale, value, tag}; }
    Placement Tag(int value) const { return {position, anchor, scale, z, value}; }
};

inline Placement At(Vec2 position) {
    return {position, {}, {}, {}, {}};
}
inline Placement At(float x, float y) {
    return At({x, y});
}

}  // namespace engine
