#pragma once

#include <memory>
#include <string>

#include "engine/base/geometry.h"
#include "engine/base/ref.h"
#include "engine/render/image.h"

namespace engine {

struct GlTexture;

// A picture that can be drawn. It needs no GL until it is, and comes back by itself on a new surface.
class Texture : public Counted {
public:
    // Given the PNG that the image was decoded from, it keeps only those few bytes once GL has the pixels: the file
    // itself may be gone or replaced when a new surface asks for them again.
    explicit Texture(Image image, std::string png = {});

    Size GetSize() const { return m_size; }          // in pixels
    void Write(int x, int y, const Image& picture);  // over a part of it, from the top left

private:
    friend class GlTextures;

    Image& Pixels() const;

    const Size m_size;
    std::string m_png;
    mutable Image m_image;
    mutable std::shared_ptr<GlTexture> m_uploaded;
    // The rows written since the last upload; none when the end is not beyond the first.
    mutable int m_firstChanged = 0;
    mutable int m_endChanged = 0;
};

}  // namespace engine
