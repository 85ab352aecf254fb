#pragma once

#include <memory>
#include <string>

#include "engine/base/geometry.h"
#include "engine/base/ref.h"
#include "engine/render/image.h"

namespace engine {

struct GlTexture;

// A picture that can be drawn. It uses GL only when it is drawn, and is restored by itself on a new surface.
class Texture : public Counted {
public:
    explicit Texture(Image image);
    // Without pixels, the file is decoded when it is first drawn. Once GL has the pixels, only the compressed file
    // stays in memory: the file on disk may be gone or replaced when a new surface needs the pixels again.
    Texture(PngFile file, Size size, Image pixels = {});

    bool AwaitsPixels() const { return m_image.IsEmpty() && !m_uploaded; }
    void TakePixels(Image pixels);  // the pixels of its file, decoded ahead; ignored when it has them already

    Size GetSize() const { return m_size; }          // in pixels
    void Write(int x, int y, const Image& picture);  // replaces a part of the picture, from the top left

private:
    friend class GlTextures;

    Image& Pixels() const;

    const Size m_size;
    PngFile m_file;  // empty once its pixels have been overwritten
    mutable Image m_image;
    mutable std::shared_ptr<GlTexture> m_uploaded;
    // The rows written since the last upload. There are none when the end isn't beyond the first.
    mutable int m_firstChanged = 0;
    mutable int m_endChanged = 0;
};

}  // namespace engine
