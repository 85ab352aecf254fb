#pragma once

#include <string>
#include <string_view>

#include "engine/pictures/sprite.h"
#include "engine/render/material.h"

// A shader program for nodes: node.SetMaterial(MakeRef<CShaderEffect>(fragmentText)). It survives a lost surface.
using CShaderEffect = engine::Material;

// The shared material for everything grey, so that a row of grey things is one draw call:
// bone.SetMaterial(GreyEffect()). Widgets have a cheaper way, which costs no draw call at all: SetBright(false).
const engine::Ref<CShaderEffect>& GreyEffect();

// A sprite whose fragment program can use the frame's own coordinates. It may declare the vec2 uniforms "pos",
// "usesize" and "allsize": (v_uv * allsize - pos) / usesize runs from 0 to 1 across the frame, from its top left. Each
// such sprite is a draw call of its own.
class CShaderSprite : public engine::Sprite {
public:
    using Sprite::Sprite;
    static engine::Ref<CShaderSprite> createWithFrameName(std::string_view name);  // null for an unknown one

    void setShaderGlslStr(const std::string& fragmentText);
    void setShaderFile(const std::string& file);           // one that is missing changes nothing
    void setUniformInt(std::string_view name, int value);  // nothing without a program

protected:
    void draw(engine::Canvas& canvas, const engine::Paint& paint) const override;

private:
    std::string m_fragmentText;
    engine::Ref<CShaderEffect> m_effect;
};
