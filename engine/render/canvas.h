#pragma once

#include <cstddef>

#include "engine/base/color.h"
#include "engine/base/geometry.h"

namespace engine {

class Material;
class Texture;

// How something is drawn: where, in which tint, with which program.
struct Paint {
    Transform toWorld;
    Color tint;
    const Material* material = nullptr;
    bool grey = false;
    bool glows = false;  // adds its light to what lies behind
};

// A corner of a triangle: where it stands, and which point of the texture lies there.
struct Corner {
    Vec2 position;
    Vec2 uv;
};

// Everything of one frame in drawing order, gathered into as few draw calls as that order allows. It needs no GL.
//
// Texture coordinates run from 0 to 1 with v downwards, as the rows of an image do. A null texture is plain white.
// The canvas keeps its textures and materials until it begins anew, and its memory for good.
class Canvas {
public:
    void Begin(Size screen);

    // The texture's part at uv fills the area, upright. A negative width or height of uv mirrors it.
    void Quad(const Paint& paint, const Texture* texture, const Rect& area, const Rect& uv = {0, 0, 1, 1});
    void Fan(const Paint& paint, const Texture* texture, const Corner* corners, size_t count);

    void PushClip(const Rect& world);  // within the clip in force
    void PopClip();

    size_t DrawCalls() const;
    size_t TriangleCount() const;
};

}  // namespace engine
