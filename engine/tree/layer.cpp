#include "engine/tree/layer.h"

#include "engine/host/screen.h"
#include "engine/render/canvas.h"

namespace engine {

Layer::Layer() : Node(ScreenSize()) {
}

ColorLayer::ColorLayer(Color fill) {
    SetFill(fill);
}

ColorLayer::ColorLayer(Color fill, Size size) : ColorLayer(fill) {
    SetSize(size);
}

void ColorLayer::SetFill(Color fill) {
    SetColor(fill);
    SetOpacity(fill.a);
}

void ColorLayer::draw(Canvas& canvas, const Paint& paint) const {
    // A material may draw something even where the colour doesn't.
    if (paint.tint.a > 0 || paint.material) canvas.Quad(paint, nullptr, Rect::Of(GetSize()));
}

}  // namespace engine
