#pragma once

#include <memory>

#include "engine/base/geometry.h"

namespace engine {

class Canvas;

// Draws canvases with OpenGL ES 2. It belongs to the context that is current when it is made; a new context needs a new
// renderer. Its destructor doesn't call GL, because the context may be gone by then.
class Renderer {
public:
    Renderer();
    ~Renderer();

    void Draw(const Canvas& canvas, const Rect& pixels);  // within the surface, which is black around them

private:
    struct State;
    const std::unique_ptr<State> m_state;
};

}  // namespace engine
