/*
 * Draws one frame in one of three ways: at its own size, stretched, or cut in nine. SetFrame
 * replaces the picture and, while the view is plain, its size too; Stretch and Slice leave the
 * plain mode for good. Drawing goes through DrawShare, which can also show just a left part of the
 * picture.
 */
#include "engine/widgets/image_view.h"

#include "engine/pictures/sheets.h"

namespace engine {

ImageView::ImageView(Frame frame) {
    SetFrame(std::move(frame));
}

ImageView::ImageView(std::string_view frameName) : ImageView(FindFrame(frameName)) {
}

Ref<ImageView> ImageView::FromFrame(std::string_view name) {
    Frame frame = FindFrame(name);
    return frame ? create<ImageView>(std::move(frame)) : nullptr;
}

bool ImageView::SetFrame(Frame frame) {
    if (!frame) return false;
    m_frame = std::move(frame);
    if (IsPlain()) SetSize(m_frame.GetSize());
    return true;
}

bool ImageView::SetFrame(std::string_view name) {
    return SetFrame(FindFrame(name));
}

void ImageView::Stretch(Size size) {
    m_fit = Fit::kStretched;
    SetSize(size);
}

void ImageView::Slice(Size size, std::optional<Rect> centre) {
    m_fit = Fit::kSliced;
    m_centre = centre;
    SetSize(size);
}

void ImageView::draw(Canvas& canvas, const Paint& paint) const {
    DrawShare(canvas, paint, 1);
}

Ref<Widget> ImageView::cloneSelf() const {
    const Ref<ImageView> copy = create<ImageView>();
    copy->CopyPictureFrom(*this);
    return copy;
}

void ImageView::DrawShare(Canvas& canvas, Paint paint, float share) const {
    if (!m_frame || share <= 0) return;
    const Rect into = Rect::Of(IsPlain() ? m_frame.GetSize() : GetSize());
    // Maps x to width - x before the node's own transform: in a picture 100 wide, 0 lands at 100
    // and 30 at 70.
    if (m_flipped) paint.toWorld = paint.toWorld * Transform{{-1, 0}, {0, 1}, {into.width, 0}};
    if (m_fit != Fit::kSliced) return m_frame.DrawPart(canvas, paint, into, {0, 0, share, 1});

    // Works on a copy, so that the replaced centre doesn't alter the stored frame.
    Frame sliced = m_frame;
    if (m_centre) sliced.centre = m_centre;
    // Narrows the target instead of cutting the picture, so both rims stay.
    sliced.DrawSliced(canvas, paint, {0, 0, into.width * share, into.height});
}

void ImageView::CopyPictureFrom(const ImageView& other) {
    // Assigned directly, because SetFrame would refuse an empty frame.
    m_frame = other.m_frame;
    m_centre = other.m_centre;
    m_fit = other.m_fit;
    m_flipped = other.m_flipped;
    SetSize(other.GetSize());
}

}  // namespace engine
