#pragma once

#include "engine/tree/node.h"

namespace engine {

// A node as large as the screen.
class Layer : public Node {
public:
    Layer();
};

// A rectangle with the node's own colour and opacity, as large as the screen unless a size is given. It doesn't take
// touches by itself.
class ColorLayer : public Layer {
public:
    explicit ColorLayer(Color fill = kTransparent);
    ColorLayer(Color fill, Size size);

    void SetFill(Color fill);  // sets colour and opacity together

protected:
    void draw(Canvas& canvas, const Paint& paint) const override;
};

}  // namespace engine
