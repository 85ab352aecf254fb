#pragma once

#include <GLES2/gl2.h>

#include <array>
#include <string>
#include <vector>

#include "engine/render/canvas.h"
#include "engine/render/gl_objects.h"
#include "engine/render/gl_textures.h"

namespace engine {

struct GlProgram {
    struct Uniform {
        std::string name;
        GLint location;
        GLenum type;
    };

    std::string fragmentText;
    std::string vertexText;
    GLuint name = 0;  // 0 when the texts don't compile
    GLint projection = -1;
    std::vector<Uniform> uniforms;  // everything except the projection and "u_texture"
    const void* owner = nullptr;
};

// The renderer's programs. A program is linked when it is first used, once for all materials with the same texts.
class GlPrograms {
public:
    // Makes the batch's program current, with all its uniforms and textures. False when no program can draw it.
    bool Use(const Canvas::Batch& batch, Size screen, GlTextures& textures);
    void DeleteUnused();

private:
    const GlProgram& Plain(size_t textureCount);
    const GlProgram& Of(const Material& material);
    static void SetUniforms(const GlProgram& program, const Material& material, GlTextures& textures);

    GlObjects<GlProgram> m_programs;
    // One program for each number of textures, so a pixel pays only for the textures of its batch.
    std::array<std::shared_ptr<GlProgram>, Canvas::kTextureUnits + 1> m_plain;
};

}  // namespace engine
