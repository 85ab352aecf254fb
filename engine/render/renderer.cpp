/*
 * Draws the batches of a canvas into a rectangle of the current GL surface. Draw clears the
 * surface, uploads all vertices and indices once, and then has GlPrograms prepare each batch
 * before it sets the scissor and issues one draw call. State keeps the textures, the programs and
 * the two buffers from frame to frame.
 */
#include "engine/render/renderer.h"

#include <GLES2/gl2.h>

#include <cmath>
#include <cstddef>

#include "engine/render/canvas.h"
#include "engine/render/gl_programs.h"
#include "engine/render/gl_textures.h"
#include "engine/render/shader_texts.h"

namespace engine {
namespace {

using Vertex = Canvas::Vertex;

// Where each attribute lies in a Vertex. Colour bytes are normalised, so 255 reaches the shader as
// 1.0. Style bytes aren't: a first byte of 2 arrives as 2.0, for which the plain fragment text
// picks "u_unit1".
const struct {
    Attribute attribute;
    GLint count;
    GLenum type;
    GLboolean normalised;
    size_t offset;
} kVertexFields[] = {
    {kPositionAttribute, 2, GL_FLOAT, GL_FALSE, offsetof(Vertex, position)},
    {kUvAttribute, 2, GL_FLOAT, GL_FALSE, offsetof(Vertex, uv)},
    {kColorAttribute, 4, GL_UNSIGNED_BYTE, GL_TRUE, offsetof(Vertex, color)},
    {kStyleAttribute, 4, GL_UNSIGNED_BYTE, GL_FALSE, offsetof(Vertex, style)},
};

// While a buffer is bound, GL takes its pointer arguments as byte offsets into that buffer.
const void* InBuffer(size_t offset) {
    return reinterpret_cast<const void*>(offset);
}

template <class T>
void Fill(GLenum target, GLuint& buffer, const std::vector<T>& content) {
    // The buffer is made once and refilled in later frames. It stays bound afterwards, which the
    // attribute pointers and the draw calls depend on.
    if (buffer == 0) glGenBuffers(1, &buffer);
    glBindBuffer(target, buffer);
    glBufferData(target, static_cast<GLsizeiptr>(content.size() * sizeof(T)), content.data(), GL_STREAM_DRAW);
}

// OpenGL ES 2 can't add an offset to the indices, so the attributes start at the batch's first vertex.
void ReadVerticesFrom(size_t first) {
    for (const auto& field : kVertexFields) {
        glEnableVertexAttribArray(field.attribute);
        // Index 0 of a batch whose firstVertex is 100 reads vertex 100. The 16-bit indices thus
        // limit the vertices of one batch, not those of the canvas.
        glVertexAttribPointer(field.attribute, field.count, field.type, field.normalised, sizeof(Vertex),
                              InBuffer(first * sizeof(Vertex) + field.offset));
    }
}

GLint Whole(float pixels) {
    return static_cast<GLint>(std::lround(pixels));
}

void ClipTo(const Rect& world, Vec2 corner, Vec2 pixelsPerUnit) {
    const Vec2 low = corner + world.At(kBottomLeft) * pixelsPerUnit;
    const Vec2 high = corner + world.At(kTopRight) * pixelsPerUnit;
    // The size comes from the rounded edges, so that clips with a common edge meet exactly. Edges
    // at 10.4 and 20.6 become 10 and 21, which makes 11 pixels; rounding the width of 10.2 would
    // give 10.
    glScissor(Whole(low.x), Whole(low.y), Whole(high.x) - Whole(low.x), Whole(high.y) - Whole(low.y));
}

}  // namespace

struct Renderer::State {
    GlTextures textures;
    GlPrograms programs;
    GLuint vertices = 0;
    GLuint indices = 0;
};

Renderer::Renderer() : m_state(std::make_unique<State>()) {
}

// It is defined here because State is incomplete in the header.
Renderer::~Renderer() = default;

void Renderer::Draw(const Canvas& canvas, const Rect& pixels) {
    m_state->textures.DeleteUnused();

    glViewport(Whole(pixels.x), Whole(pixels.y), Whole(pixels.width), Whole(pixels.height));
    // glClear ignores the viewport but obeys the scissor, which still holds the last clip of the
    // previous frame.
    glDisable(GL_SCISSOR_TEST);
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    glEnable(GL_SCISSOR_TEST);
    glEnable(GL_BLEND);
    // Colours are premultiplied, so the source is added in full and only what lies behind is
    // dimmed.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    Fill(GL_ARRAY_BUFFER, m_state->vertices, canvas.m_vertices);
    Fill(GL_ELEMENT_ARRAY_BUFFER, m_state->indices, canvas.m_indices);

    const Size screen = canvas.m_screen.GetSize();
    for (const Canvas::Batch& batch : canvas.m_batches) {
        if (!m_state->programs.Use(batch, screen, m_state->textures)) continue;
        ClipTo(batch.clip, pixels.At(kBottomLeft), {pixels.width / screen.width, pixels.height / screen.height});
        ReadVerticesFrom(batch.firstVertex);
        glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(batch.indexCount), GL_UNSIGNED_SHORT,
                       InBuffer(batch.firstIndex * sizeof(uint16_t)));
    }

    // This happens last, so that the materials of a rebuilt window can take over the programs of the old ones.
    m_state->programs.DeleteUnused();
}

}  // namespace engine
