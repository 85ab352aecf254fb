/*
 * Draws the title logo through a shader that is animated by one looping phase. The constructor
 * builds the material from the logo's frame and the input frames, and starts the updates only when
 * that succeeded, so update can use the material unchecked.
 */
#include "client/stages/start/title_picture.h"

#include <cmath>

#include "engine/pictures/sheets.h"

using namespace engine;

namespace {

constexpr float kLoopSeconds = 120;

constexpr struct {
    const char* frame;
    const char* texture;  // the two uniforms
    const char* area;
} kInputs[] = {
    {"shaderPosTextrue.png", "p_shaderPosTextrue", "p_shadertextrue_pos2"},
    {"noise_lightning.png", "p_noise_lightning", "p_noiselightning_pos3"},
    {"noise_fire.png", "p_noise_fire", "p_fire_pos4"},
};

std::array<float, 4> AreaInTexture(const Frame& frame) {
    const Rect area = frame.Uv();
    return {area.x, area.y, area.width, area.height};
}

Ref<Material> MakeMaterial(const Frame& picture) {
    const Ref<Material> material = Material::FromFile("shader/lodingShader.fsh");
    if (!material || !picture) return nullptr;
    material->Set("p_textrue_pos1", AreaInTexture(picture));
    for (const auto& input : kInputs) {
        const Frame frame = FindFrame(input.frame);
        if (!frame) return nullptr;
        material->Set(input.texture, frame.texture);
        material->Set(input.area, AreaInTexture(frame));
    }
    return material;
}

}  // namespace

CTitlePicture::CTitlePicture() : Sprite("picture_01.png") {
    SetMaterial(MakeMaterial(GetFrame()));
    if (GetMaterial()) StartUpdates();
}

void CTitlePicture::update(float seconds) {
    // Keeps the phase from 0 to just under 1, one round in 120 seconds: at 0.99 a step of 2.4
    // seconds adds 0.02, and 1.01 becomes 0.01.
    m_phase = std::fmod(m_phase + seconds / kLoopSeconds, 1.f);
    GetMaterial()->Set("phase", m_phase);
}
