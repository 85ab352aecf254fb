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
// Each material has values of its own, while materials of the same texts share one compiled program. Both live
// outside GL and survive a lost surface. A text that does not compile is logged once and draws as the plain program.
// A uniform that the program lacks is ignored, and one that is not set is 0. It is drawn even at opacity 0, because
// its text decides what is seen.
//
// A fragment text is given, and does not declare, "v_uv", "v_color" and the sampler "u_texture"; colours are
// multiplied by their opacity. A vertex text is given "a_position", "a_uv", "a_color" and the matrix "u_projection",
// and sets "v_uv", "v_color" and gl_Position. "a_position" is a vec4 in the world; gl_FragCoord counts pixels.
class Material : public Counted {
public:
    explicit Material(std::string fragmentText, std::string vertexText = {});
    static Ref<Material> FromFile(const std::string& name, const std::string& prefix = {});  // null when missing

    void Set(std::string_view uniform, int value);
    void Set(std::string_view uniform, float value);
    void Set(std::string_view uniform, Vec2 value);
    void Set(std::string_view uniform, const std::array<float, 4>& value);
    void Set(std::string_view uniform, Ref<Texture> texture);

    bool MovesCorners() const { return !m_vertexText.empty(); }

private:
    friend class GlPrograms;

    // It is given to the program as the kind that the program declares.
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
