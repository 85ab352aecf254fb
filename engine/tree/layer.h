#pragma once

#include "engine/tree/node.h"

namespace engine {

// A node as large as the screen.
class Layer : public Node {
public:
    Layer();
};

// A rectangle of the node's own colour and opacity, as large as the screen unless a size is given.
// It takes no touches by itself.
class ColorLayer : public Layer {
public:
    explicit ColorLayer(Color fill = kTransparent);
    ColorLayer(Color fill, Size size);

    void SetFill(Color fill);  // colour and opacity in one

protected:
    void draw(Canvas& canvas, const Paint& paint) const override;
};

}  // namespace engine
