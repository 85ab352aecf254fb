#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <vector>

#include "engine/base/color.h"
#include "engine/base/geometry.h"
#include "engine/render/material.h"
#include "engine/render/texture.h"

namespace engine {

// How something is drawn: its place, tint and program.
struct Paint {
    Transform toWorld;
    Color tint;
    const Material* material = nullptr;
    bool grey = false;
    bool glows = false;  // adds its light to what lies behind it
};

// A corner of a triangle: its position, and the point of the texture that lies there.
struct Corner {
    Vec2 position;
    Vec2 uv;
};

// Everything that one frame draws, in drawing order, combined into as few draw calls as that order allows. It needs no
// GL.
//
// Texture coordinates run from 0 to 1 with v downwards, like the rows of an image. A null texture is plain white.
// The canvas keeps its textures and materials until the next frame begins, and never gives back its memory.
class Canvas {
public:
    static constexpr size_t kTextureUnits = 8;  // the minimum that OpenGL ES 2 guarantees

    // How a vertex is shaded. The vertex carries it, so a change of shading costs no draw call.
    struct Style {
        uint8_t texture = 0;  // the number within its batch, counted from 1; 0 means none
        uint8_t grey = 0;
        uint8_t glows = 0;
        uint8_t padding = 0;
    };

    struct Vertex {
        Vec2 position;  // in the world
        Vec2 uv;
        Color color;  // premultiplied with its opacity
        Style style;
    };

    // One draw call. Its indices count from its first vertex. A batch with a material has at most one texture.
    struct Batch {
        Rect clip;
        Ref<const Material> material;
        std::array<Ref<const Texture>, kTextureUnits> textures;
        size_t textureCount = 0;
        float area = 0;  // the area that its triangles cover, with overlaps counted each time
        size_t firstVertex = 0;
        size_t firstIndex = 0;
        size_t indexCount = 0;
    };

    void Begin(Size screen);

    // The part of the texture at "uv" fills the area upright. A negative width or height of "uv" mirrors it.
    void Quad(const Paint& paint, const Texture* texture, const Rect& area, const Rect& uv = {0, 0, 1, 1});
    void Fan(const Paint& paint, const Texture* texture, const Corner* corners, size_t count);

    void PushClip(const Rect& world);  // within the current clip
    void PopClip();

    size_t DrawCalls() const { return m_batches.size(); }
    size_t TriangleCount() const { return m_indices.size() / 3; }

private:
    friend class Renderer;

    const Rect& Clip() const { return m_clips.empty() ? m_screen : m_clips.back(); }
    float SeenArea(const Paint& paint, const Rect& area) const;  // 0 when there is nothing to draw
    void Append(const Paint& paint, const Texture* texture, const Corner* corners, size_t count, float seenArea);
    Batch& BatchFor(const Material* material, const Texture* texture, size_t vertexCount, float area);

    Rect m_screen;
    std::vector<Rect> m_clips;
    std::vector<Vertex> m_vertices;
    std::vector<uint16_t> m_indices;
    std::vector<Batch> m_batches;
};

}  // namespace engine
