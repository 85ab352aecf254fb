#pragma once

#include <array>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/geometry.h"
#include "engine/base/ref.h"
#include "engine/render/texture.h"

namespace engine {

struct GlProgram;

// A shader program with the values of its uniforms, to be set on nodes.
//
// Each material has its own values, but materials with the same texts share one compiled program. Both exist
// outside GL and survive a lost surface. A text that doesn't compile is logged once, and the node is drawn plainly.
// Uniforms that the program doesn't have are ignored, and those that aren't set are 0. Nodes with a material are drawn
// even at opacity 0, because the program decides what is visible.
//
// A fragment text can use "v_uv", "v_color" and the sampler "u_texture" without declaring them; colours are
// premultiplied. A vertex text can use "a_position", "a_uv", "a_color" and the matrix "u_projection", and must set
// "v_uv", "v_color" and gl_Position. "a_position" is a vec4 in the world; gl_FragCoord counts pixels.
class Material : public Counted {
public:
    explicit Material(std::string fragmentText, std::string vertexText = {});
    // null when the file is missing
    static Ref<Material> FromFile(const std::string& name, const std::string& prefix = {});

    void Set(std::string_view uniform, int value);
    void Set(std::string_view uniform, float value);
    void Set(std::string_view uniform, Vec2 value);
    void Set(std::string_view uniform, const std::array<float, 4>& value);
    void Set(std::string_view uniform, Ref<Texture> texture);

    bool MovesCorners() const { return !m_vertexText.empty(); }

private:
    friend class GlPrograms;

    // The value is converted to the type that the program declares.
    struct Value {
        std::array<double, 4> numbers{};
        Ref<Texture> texture;
    };

    void Store(std::string_view uniform, Value value);

    const std::string m_fragmentText;
    const std::string m_vertexText;
    std::map<std::string, Value, std::less<>> m_values;
    mutable std::shared_ptr<GlProgram> m_linked;
};

}  // namespace engine
