/*
 * Finds or builds the GL program for a batch and makes it ready to draw. Use prefers the program
 * of the batch's material and falls back to a plain one when there is no material or its texts
 * failed to build. Of and Plain build on first demand through Build, and m_programs owns the
 * results. A failed build is stored too, with the name 0, so it isn't compiled and logged again
 * for each batch. All of this needs the renderer's GL context to be current.
 */
#include "engine/render/gl_programs.h"

#include <algorithm>

#include "engine/render/shader_texts.h"
#include "qo_lib/log.h"

namespace engine {
namespace {

constexpr GLsizei kLongestReport = 1024;
constexpr GLsizei kLongestName = 256;

bool Attach(GLuint program, GLenum kind, const std::string& text) {
    const GLuint shader = glCreateShader(kind);
    const char* source = text.c_str();
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    GLint compiled = GL_FALSE;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
    if (compiled) {
        glAttachShader(program, shader);
    } else {
        char report[kLongestReport] = "";
        glGetShaderInfoLog(shader, kLongestReport, nullptr, report);
        qo_lib::qoLog().Error("A shader does not compile: %s", report);
    }
    glDeleteShader(shader);  // it exists while it is attached
    return compiled;
}

bool Link(GLuint program) {
    // Bindings take effect when the program is linked, so they must come first. Each attribute
    // gets its place in kAttributeNames as its location, the same in all programs built here.
    for (GLuint i = 0; i < kAttributeCount; ++i) glBindAttribLocation(program, i, kAttributeNames[i]);
    glLinkProgram(program);
    GLint linked = GL_FALSE;
    glGetProgramiv(program, GL_LINK_STATUS, &linked);
    if (linked) return true;
    char report[kLongestReport] = "";
    glGetProgramInfoLog(program, kLongestReport, nullptr, report);
    qo_lib::qoLog().Error("A shader does not link: %s", report);
    return false;
}

// Lists the uniforms that the linker kept; one that the shaders declare but don't use is not
// active and may be missing. SetUniforms later walks this list, so it needs no lookup of locations
// while drawing.
std::vector<GlProgram::Uniform> OwnUniforms(GLuint program) {
    GLint count = 0;
    glGetProgramiv(program, GL_ACTIVE_UNIFORMS, &count);
    std::vector<GlProgram::Uniform> uniforms;
    for (GLint i = 0; i < count; ++i) {
        char name[kLongestName] = "";
        GLint length = 0;
        GLenum type = 0;
        glGetActiveUniform(program, static_cast<GLuint>(i), kLongestName, nullptr, &length, &type, name);
        GlProgram::Uniform uniform{name, glGetUniformLocation(program, name), type};
        if (uniform.name != "u_projection" && uniform.name != "u_texture") uniforms.push_back(std::move(uniform));
    }
    return uniforms;
}

GlProgram Build(const std::string& fragmentText, const std::string& vertexText) {
    GlProgram program{fragmentText, vertexText, glCreateProgram(), -1, {}};
    // Stops at the first step that fails, so a broken vertex shader is logged without trying the
    // fragment shader.
    if (Attach(program.name, GL_VERTEX_SHADER, WholeVertexText(vertexText)) &&
        Attach(program.name, GL_FRAGMENT_SHADER, WholeFragmentText(fragmentText)) && Link(program.name)) {
        program.projection = glGetUniformLocation(program.name, "u_projection");
        program.uniforms = OwnUniforms(program.name);
    } else {
        // Deleting the program also frees the shaders attached to it. The name becomes 0, which
        // Use checks.
        glDeleteProgram(std::exchange(program.name, 0));
    }
    return program;
}

}  // namespace

bool GlPrograms::Use(const Canvas::Batch& batch, Size screen, GlTextures& textures) {
    // The first call of Of may compile; the second finds the link that the first one left in the
    // material.
    const bool isOwn = batch.material && Of(*batch.material).name != 0;
    const GlProgram& program = isOwn ? Of(*batch.material) : Plain(batch.textureCount);
    if (program.name == 0) return false;

    glUseProgram(program.name);
    // Column by column, this maps the screen to GL's range from -1 to 1. On a screen 800 wide, x =
    // 200 becomes 200 * 2 / 800 - 1 = -0.5.
    const GLfloat projection[] = {2 / screen.width, 0, 0, 0, 0, 2 / screen.height, 0, 0, 0, 0, 1, 0, -1, -1, 0, 1};
    glUniformMatrix4fv(program.projection, 1, GL_FALSE, projection);
    if (isOwn) {
        // Unit 0 belongs to the batch's own texture. The sampler "u_texture" is left out of the
        // uniform list and keeps GL's initial value 0, so it reads this unit.
        textures.Bind(0, batch.textures[0].Get());
        SetUniforms(program, *batch.material, textures);
    } else {
        for (size_t unit = 0; unit < batch.textureCount; ++unit) textures.Bind(unit, batch.textures[unit].Get());
    }
    return true;
}

void GlPrograms::DeleteUnused() {
    // Programs in m_plain, and those that a living material links to, have a second holder and
    // stay.
    m_programs.DeleteUnused([](const GlProgram& program) { glDeleteProgram(program.name); });
}

const GlProgram& GlPrograms::Plain(size_t textureCount) {
    std::shared_ptr<GlProgram>& program = m_plain[textureCount];
    if (program) return *program;
    program = m_programs.Add(Build(PlainFragmentText(textureCount), {}));
    // Uniform calls act on the current program. The samplers need setting only once, because a
    // program keeps its uniforms and Use binds texture i to unit i each time.
    glUseProgram(program->name);
    for (size_t unit = 0; unit < textureCount; ++unit) {
        glUniform1i(glGetUniformLocation(program->name, PlainSampler(unit).c_str()), static_cast<GLint>(unit));
    }
    return *program;
}

const GlProgram& GlPrograms::Of(const Material& material) {
    // A link made by another list, or by one that has since been destroyed, has a different owner,
    // and the search below replaces it.
    if (m_programs.Holds(material.m_linked)) return *material.m_linked;
    const auto& all = m_programs.All();
    const auto same = std::find_if(all.begin(), all.end(), [&](const std::shared_ptr<GlProgram>& program) {
        return program->fragmentText == material.m_fragmentText && program->vertexText == material.m_vertexText;
    });
    material.m_linked =
        same != all.end() ? *same : m_programs.Add(Build(material.m_fragmentText, material.m_vertexText));
    return *material.m_linked;
}

// Every uniform is set. Otherwise it would keep the value of the last material that used the program.
void GlPrograms::SetUniforms(const GlProgram& program, const Material& material, GlTextures& textures) {
    const Material::Value unset;
    GLint unit = 0;
    for (const GlProgram::Uniform& uniform : program.uniforms) {
        const auto found = material.m_values.find(uniform.name);
        const Material::Value& value = found != material.m_values.end() ? found->second : unset;
        GLfloat numbers[4];
        std::copy(value.numbers.begin(), value.numbers.end(), numbers);
        switch (uniform.type) {
            case GL_BOOL:
            case GL_INT:
                // Rounds instead of cutting off, so 2.9999 becomes 3 and not 2.
                glUniform1i(uniform.location, static_cast<GLint>(std::lround(value.numbers[0])));
                break;
            case GL_FLOAT:
                glUniform1fv(uniform.location, 1, numbers);
                break;
            case GL_FLOAT_VEC2:
                glUniform2fv(uniform.location, 1, numbers);
                break;
            case GL_FLOAT_VEC3:
                glUniform3fv(uniform.location, 1, numbers);
                break;
            case GL_FLOAT_VEC4:
                glUniform4fv(uniform.location, 1, numbers);
                break;
            case GL_SAMPLER_2D:
                // Counts up before binding, since unit 0 is taken by the batch's texture: two
                // samplers get the units 1 and 2.
                textures.Bind(static_cast<size_t>(++unit), value.texture.Get());
                glUniform1i(uniform.location, unit);
                break;
        }
    }
}

}  // namespace engine
