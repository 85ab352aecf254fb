/*
 * Draws a frame cut in nine at the node's size, with the node's own centre, if it has one, in
 * place of the frame's.
 */
#include "engine/pictures/nine_slice.h"

#include "engine/pictures/sheets.h"

namespace engine {

NineSlice::NineSlice(std::string_view frameName, Size size, std::optional<Rect> centre) : Node(size), m_centre(centre) {
    SetAnchor(kMiddle);
    SetFrame(frameName);
}

// Null for an unknown frame, where the constructor would give a node that draws nothing.
Ref<NineSlice> NineSlice::FromFrame(std::string_view name, Size size, std::optional<Rect> centre) {
    return FindFrame(name) ? create<NineSlice>(name, size, centre) : nullptr;
}

bool NineSlice::SetFrame(std::string_view name) {
    Frame frame = FindFrame(name);
    if (!frame) return false;
    m_frame = std::move(frame);
    // Repeated for each new frame, which brings the centre from its sheet.
    if (m_centre) m_frame.centre = m_centre;
    return true;
}

void NineSlice::draw(Canvas& canvas, const Paint& paint) const {
    m_frame.DrawSliced(canvas, paint, Rect::Of(GetSize()));
}

}  // namespace engine
