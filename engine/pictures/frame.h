#pragma once

#include <optional>

#include "engine/base/geometry.h"
#include "engine/render/canvas.h"
#include "engine/render/texture.h"

namespace engine {

// One picture: a part of a texture, with one pixel for each design unit. It is a value that keeps its texture alive, so
// unloading a sheet never takes a picture from a node. An empty frame converts to false and draws nothing.
struct Frame {
    Ref<Texture> texture;
    Rect area;                   // in the texture's pixels, from its top left
    std::optional<Rect> centre;  // the part that stretches when the frame is cut in nine, from the frame's top left

    explicit operator bool() const { return static_cast<bool>(texture); }
    Size GetSize() const { return area.GetSize(); }
    Rect Uv() const;

    void Draw(Canvas& canvas, const Paint& paint, const Rect& into) const;  // stretched as a whole
    // Draws a part of the picture without squeezing it, in shares (0 to 1) from its lower left.
    void DrawPart(Canvas& canvas, const Paint& paint, const Rect& into, const Rect& part) const;
    // The corners keep their size as far as there is room. Without a centre, the middle third stretches.
    void DrawSliced(Canvas& canvas, const Paint& paint, const Rect& into) const;
};

}  // namespace engine
