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
    GLuint name = 0;  // 0: the texts do not compile
    GLint projection = -1;
    std::vector<Uniform> uniforms;  // all but the projection and "u_texture"
    const void* owner = nullptr;
};

// The renderer's programs: links them when they are first drawn with, one for all materials of the same texts.
class GlPrograms {
public:
    // Makes the batch's program current, with all its uniforms and textures. False when there is none to draw with.
    bool Use(const Canvas::Batch& batch, Size screen, GlTextures& textures);
    void DeleteUnused();

private:
    const GlProgram& Plain(size_t textureCount);
    const GlProgram& Of(const Material& material);
    static void SetUniforms(const GlProgram& program, const Material& material, GlTextures& textures);

    GlObjects<GlProgram> m_programs;
    // By the number of textures: a pixel pays for no more of them than its batch has.
    std::array<std::shared_ptr<GlProgram>, Canvas::kTextureUnits + 1> m_plain;
};

}  // namespace engine
