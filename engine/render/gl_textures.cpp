/*
 * Binds textures for drawing and brings their GL copies up to date first. Bind selects the unit,
 * has Create make a GL texture if this context holds none, and then uploads the changed rows.
 * Create only reserves storage and marks all rows as changed, so first and later uploads share one
 * path. Both helpers work on the texture bound at that moment.
 */
#include "engine/render/gl_textures.h"

#include <algorithm>
#include <vector>

namespace engine {

void GlTextures::Bind(size_t unit, const Texture* texture) {
    const Texture& bound = texture ? *texture : *m_white;
    glActiveTexture(static_cast<GLenum>(GL_TEXTURE0 + unit));
    if (m_textures.Holds(bound.m_uploaded)) {
        glBindTexture(GL_TEXTURE_2D, bound.m_uploaded->name);
    } else {
        Create(bound);
    }
    if (bound.m_firstChanged < bound.m_endChanged) UploadChanges(bound);
}

void GlTextures::DeleteUnused() {
    m_textures.DeleteUnused([](const GlTexture& texture) { glDeleteTextures(1, &texture.name); });
}

void GlTextures::Create(const Texture& texture) {
    GLuint name = 0;
    glGenTextures(1, &name);
    glBindTexture(GL_TEXTURE_2D, name);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    const Image& image = texture.Pixels();
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, image.width, image.height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);

    texture.m_uploaded = m_textures.Add({name});
    texture.m_firstChanged = 0;
    // An empty image leaves an empty range, so Bind skips the upload.
    texture.m_endChanged = image.IsEmpty() ? 0 : image.height;
}

void GlTextures::UploadChanges(const Texture& texture) {
    Image& image = texture.Pixels();
    // The end is exclusive: rows 10 to 14 mean four rows.
    const int rowCount = texture.m_endChanged - texture.m_firstChanged;
    const size_t pixelCount = static_cast<size_t>(rowCount) * image.width;
    const bool isFile = !texture.m_file.bytes.empty();
    Color* rows = &image.At(0, texture.m_firstChanged);
    std::vector<Color> copy;
    if (!isFile) {  // only a file's pixels may be changed in place, because they are discarded below
        copy.assign(rows, rows + pixelCount);
        rows = copy.data();
    }
    // Premultiplying pixels that are kept would darken them again at the next upload: at half
    // opacity, 200 would become 100, then 50.
    std::transform(rows, rows + pixelCount, rows, Premultiplied);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, texture.m_firstChanged, image.width, rowCount, GL_RGBA, GL_UNSIGNED_BYTE,
                    rows);

    texture.m_firstChanged = texture.m_endChanged = 0;
    // Must follow the upload, because "rows" points into this image.
    if (isFile) image = Image();
}

}  // namespace engine
