#include "engine/render/shader_texts.h"

namespace engine {
namespace {

constexpr char kVertexInputs[] = R"(
attribute vec4 a_position;
attribute vec2 a_uv;
attribute vec4 a_color;
attribute vec3 a_style;
uniform mat4 u_projection;
)";

// Medium precision can't distinguish the texels of a large sheet.
constexpr char kFragmentInputs[] = R"(
#ifdef GL_FRAGMENT_PRECISION_HIGH
precision highp float;
#else
precision mediump float;
#endif
uniform sampler2D u_texture;
)";

constexpr char kVaryings[] = R"(
varying vec2 v_uv;
varying vec4 v_color;
varying vec3 v_style;
)";

constexpr char kPlainVertexText[] = R"(
void main() {
    gl_Position = u_projection * a_position;
    v_uv = a_uv;
    v_color = a_color;
}
)";

constexpr char kVertexEnding[] = "v_style = a_style;";

// A colour with light but no opacity is added to what lies behind it.
constexpr char kFragmentEnding[] = R"(
    vec4 color = gl_FragColor;
    vec3 grey = vec3(dot(color.rgb, vec3(0.299, 0.587, 0.114)));
    gl_FragColor = vec4(mix(color.rgb, grey, v_style.y), color.a * (1.0 - v_style.z));
)";

// The text's main function is renamed, so that our own main function can call it first.
std::string Enclose(const char* inputs, const std::string& text, const char* ending) {
    return std::string(inputs) + kVaryings + "#define main ownMain\n#line 1\n" + text +
           "\n#undef main\nvoid main() {\n    ownMain();\n" + ending + "}\n";
}

}  // namespace

std::string WholeVertexText(const std::string& text) {
    return Enclose(kVertexInputs, text.empty() ? kPlainVertexText : text, kVertexEnding);
}

std::string WholeFragmentText(const std::string& text) {
    return Enclose(kFragmentInputs, text, kFragmentEnding);
}

// OpenGL ES 2 can't index samplers with a variable, so every case is written out.
std::string PlainFragmentText(size_t textureCount) {
    std::string samplers;
    std::string choice = "if (v_style.x < 0.5) texel = vec4(1.0);\n";
    for (size_t unit = 0; unit < textureCount; ++unit) {
        const std::string sampler = PlainSampler(unit);
        samplers += "uniform sampler2D " + sampler + ";\n";
        choice +=
            "else if (v_style.x < " + std::to_string(unit + 1) + ".5) texel = texture2D(" + sampler + ", v_uv);\n";
    }
    return samplers + "void main() {\nvec4 texel = vec4(1.0);\n" + choice + "gl_FragColor = texel * v_color;\n}\n";
}

std::string PlainSampler(size_t unit) {
    return "u_unit" + std::to_string(unit);
}

}  // namespace engine
