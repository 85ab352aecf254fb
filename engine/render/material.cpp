/*
 * Keeps a shader program's two texts and the latest value of each uniform, without calling GL.
 * Each Set overload packs its argument into one Value, up to four numbers or a texture, and hands
 * it to Store, which keeps one entry per name.
 */
#include "engine/render/material.h"

#include "engine/services/files.h"
#include "qo_lib/log.h"

namespace engine {

Material::Material(std::string fragmentText, std::string vertexText)
    : m_fragmentText(std::move(fragmentText)), m_vertexText(std::move(vertexText)) {
}

Ref<Material> Material::FromFile(const std::string& name, const std::string& prefix) {
    // The prefix is joined directly to the text, so it needs its own line break when the file must
    // start on a new line.
    if (const std::optional<std::string> text = ReadFile(name)) return MakeRef<Material>(prefix + *text);
    qo_lib::qoLog().Error("%s: cannot be read", name.c_str());
    return nullptr;
}

void Material::Set(std::string_view uniform, int value) {
    Store(uniform, {{static_cast<double>(value)}, nullptr});
}

void Material::Set(std::string_view uniform, float value) {
    Store(uniform, {{value}, nullptr});
}

void Material::Set(std::string_view uniform, Vec2 value) {
    Store(uniform, {{value.x, value.y}, nullptr});
}

void Material::Set(std::string_view uniform, const std::array<float, 4>& value) {
    Store(uniform, {{value[0], value[1], value[2], value[3]}, nullptr});
}

void Material::Set(std::string_view uniform, Ref<Texture> texture) {
    Store(uniform, {{}, std::move(texture)});
}

void Material::Store(std::string_view uniform, Value value) {
    // Searched first, so a value that is set in every frame creates no string.
    if (const auto known = m_values.find(uniform); known != m_values.end()) {
        // The whole Value is replaced, so a number set over a texture also drops this material's
        // reference to that texture.
        known->second = std::move(value);
    } else {
        m_values.emplace(uniform, std::move(value));
    }
}

}  // namespace engine
