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
    static constexpr size_t kTextureUnits = 8;  // the least that OpenGL ES 2 promises

    // How a vertex is shaded. It travels with the vertex, so that a change of it costs no draw call.
    struct Style {
        uint8_t texture = 0;  // among those of its batch, counted from 1; 0 is none
        uint8_t grey = 0;
        uint8_t glows = 0;
        uint8_t padding = 0;
    };

    struct Vertex {
        Vec2 position;  // in the world
        Vec2 uv;
        Color color;  // multiplied by its opacity
        Style style;
    };

    // One draw call. Its indices count from its first vertex; with a material it has one texture at most.
    struct Batch {
        Rect clip;
        Ref<const Material> material;
        std::array<Ref<const Texture>, kTextureUnits> textures;
        size_t textureCount = 0;
        float area = 0;  // how much its triangles cover, each counted for itself
        size_t firstVertex = 0;
        size_t firstIndex = 0;
        size_t indexCount = 0;
    };

    void Begin(Size screen);

    // The texture's part at uv fills the area, upright. A negative width or height of uv mirrors it.
    void Quad(const Paint& paint, const Texture* texture, const Rect& area, const Rect& uv = {0, 0, 1, 1});
    void Fan(const Paint& paint, const Texture* texture, const Corner* corners, size_t count);

    void PushClip(const Rect& world);  // within the clip in force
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
