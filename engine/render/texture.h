#pragma once

#include "engine/base/geometry.h"
#include "engine/base/ref.h"
#include "engine/render/image.h"

namespace engine {

// A picture that can be drawn. It needs no GL until it is, and comes back by itself on a new surface.
class Texture : public Counted {
public:
    explicit Texture(Image image);

    Size GetSize() const;                            // in pixels
    void Write(int x, int y, const Image& picture);  // over a part of it, from the top left
};

}  // namespace engine
