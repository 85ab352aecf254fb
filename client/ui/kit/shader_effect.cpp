/*
 * Gives nodes and sprites fragment programs of their own. A sprite wraps its program in a
 * material, remembers the text it came from, and tells the program before each draw where its
 * frame lies in the texture. The grey effect instead lives in one lasting object that every caller
 * shares.
 */
#include "client/ui/kit/shader_effect.h"

#include "engine/base/lasting.h"
#include "engine/pictures/sheets.h"
#include "engine/services/files.h"

using namespace engine;

namespace {

struct SGrey {
    const Ref<CShaderEffect> effect = MakeRef<CShaderEffect>(R"(
        void main() {
            vec4 color = texture2D(u_texture, v_uv) * v_color;
            gl_FragColor = vec4(vec3(dot(color.rgb, vec3(0.299, 0.587, 0.114))), color.a);
        })");
};

}  // namespace

const Ref<CShaderEffect>& GreyEffect() {
    return Lasting<SGrey>().effect;
}

Ref<CShaderSprite> CShaderSprite::createWithFrameName(std::string_view name) {
    const Frame frame = FindFrame(name);
    return frame ? create<CShaderSprite>(frame) : nullptr;
}

// The same text again keeps the material and the uniforms set on it. A new text makes a new
// material, so setUniformInt has to come after it.
void CShaderSprite::setShaderGlslStr(const std::string& fragmentText) {
    if (fragmentText == m_fragmentText) return;
    m_fragmentText = fragmentText;
    m_effect = MakeRef<CShaderEffect>(fragmentText);
    SetMaterial(m_effect);
}

void CShaderSprite::setShaderFile(const std::string& file) {
    if (const std::optional<std::string> text = ReadFile(file)) setShaderGlslStr(*text);
}

void CShaderSprite::setUniformInt(std::string_view name, int value) {
    if (m_effect) m_effect->Set(name, value);
}

// The uniforms are set here, since the frame may change at any time.
void CShaderSprite::draw(Canvas& canvas, const Paint& paint) const {
    if (const Frame& frame = GetFrame(); frame && m_effect) {
        // For a frame at x 100, 50 wide, in a texture 200 wide, a v_uv.x of 0.625 gives (0.625 *
        // 200 - 100) / 50 = 0.5, its middle.
        m_effect->Set("pos", Vec2{frame.area.x, frame.area.y});
        m_effect->Set("usesize", frame.GetSize().At(kTopRight));
        m_effect->Set("allsize", frame.texture->GetSize().At(kTopRight));
    }
    Sprite::draw(canvas, paint);
}
