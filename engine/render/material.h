#pragma once

#include <array>
#include <string>
#include <string_view>

#include "engine/base/geometry.h"
#include "engine/base/ref.h"
#include "engine/render/texture.h"

namespace engine {

// A shader program with the values of its uniforms, to be set on nodes.
//
// Each material has values of its own, while materials of the same texts share one compiled program. Both live
// outside GL and survive a lost surface. A text that does not compile is logged once and draws as the plain program.
// A uniform that the program lacks is ignored.
//
// A fragment text is given, and does not declare, "v_uv", "v_color" and the sampler "u_texture"; colours are
// multiplied by their opacity. A vertex text is given "a_position", "a_uv", "a_color" and the matrix "u_projection".
class Material : public Counted {
public:
    explicit Material(std::string fragmentText, std::string vertexText = {});
    static Ref<Material> FromFile(const std::string& name, const std::string& prefix = {});  // null when missing

    void Set(std::string_view uniform, int value);
    void Set(std::string_view uniform, float value);
    void Set(std::string_view uniform, Vec2 value);
    void Set(std::string_view uniform, const std::array<float, 4>& value);
    void Set(std::string_view uniform, Ref<Texture> texture);
};

}  // namespace engine
