/*
 * Draws a rectangle in a fill colour and over it a background frame cut in nine, both to the
 * widget's size. Either may be missing, and a fully transparent fill costs no draw call.
 */
#include "engine/widgets/panel.h"

#include "engine/pictures/sheets.h"

namespace engine {

Panel::Panel(Size size, Color fill) : m_fill(fill) {
    SetAnchor(kBottomLeft);
    SetSize(size);
}

bool Panel::SetBackground(std::string_view frameName, std::optional<Rect> centre) {
    Frame frame = FindFrame(frameName);
    if (!frame) return false;
    m_background = std::move(frame);
    // Changes only the panel's own copy; without the argument the frame keeps its centre.
    if (centre) m_background.centre = centre;
    return true;
}

void Panel::draw(Canvas& canvas, const Paint& paint) const {
    if (m_fill.a > 0) {
        Paint filled = paint;
        // Multiplied, so that a tint on the panel colours the fill too.
        filled.tint = paint.tint * m_fill;
        canvas.Quad(filled, nullptr, Rect::Of(GetSize()));
    }
    if (m_background) m_background.DrawSliced(canvas, paint, Rect::Of(GetSize()));
}

Ref<Widget> Panel::cloneSelf() const {
    const Ref<Panel> copy = create<Panel>();
    copy->CopyPanelFrom(*this);
    return copy;
}

void Panel::CopyPanelFrom(const Panel& other) {
    SetSize(other.GetSize());
    m_fill = other.m_fill;
    m_background = other.m_background;
}

}  // namespace engine
