#pragma once

#include <GLES2/gl2.h>

#include "engine/render/gl_objects.h"
#include "engine/render/texture.h"

namespace engine {

struct GlTexture {
    GLuint name = 0;
    const void* owner = nullptr;
};

// The renderer's textures. Pixels are uploaded when a texture is first drawn, and again when they change.
class GlTextures {
public:
    void Bind(size_t unit, const Texture* texture);  // null means plain white
    void DeleteUnused();

private:
    void Create(const Texture& texture);
    static void UploadChanges(const Texture& texture);

    GlObjects<GlTexture> m_textures;
    const Ref<Texture> m_white = MakeRef<Texture>(Image(1, 1, kWhite));
};

}  // namespace engine
