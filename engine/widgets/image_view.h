#pragma once

#include <optional>
#include <string_view>

#include "engine/pictures/frame.h"
#include "engine/widgets/widget.h"

namespace engine {

// A frame as a widget. It draws the frame itself, so a material that is set on it works.
//
// A plain one takes the size of every frame it is given. A size set later only changes the area that can be hit; the
// picture stays at the lower left. Made from an unknown name, it is empty; the factory gives null instead.
class ImageView : public Widget {
public:
    explicit ImageView(Frame frame = {});
    explicit ImageView(std::string_view frameName);
    static Ref<ImageView> FromFrame(std::string_view name);

    const Frame& GetFrame() const { return m_frame; }
    // False for an empty or unknown frame, which changes nothing.
    bool SetFrame(Frame frame);
    bool SetFrame(std::string_view name);

    // From now on every frame fills the size, including frames set later: stretched as a whole, or cut in nine around
    // the centre.
    void Stretch(Size size);
    void Slice(Size size, std::optional<Rect> centre = {});
    bool IsPlain() const { return m_fit == Fit::kPlain; }

    // mirrors the picture from left to right, but not the children
    void SetFlipped(bool flipped) { m_flipped = flipped; }

protected:
    void draw(Canvas& canvas, const Paint& paint) const override;
    Ref<Widget> cloneSelf() const override;

    void DrawShare(Canvas& canvas, Paint paint, float share) const;  // a share of the picture's width, from its left
    void CopyPictureFrom(const ImageView& other);

private:
    friend class Button;  // the widget whose background it is
    enum class Fit { kPlain, kStretched, kSliced };

    Frame m_frame;
    std::optional<Rect> m_centre;  // replaces the frame's own centre
    Fit m_fit = Fit::kPlain;
    bool m_flipped = false;
};

}  // namespace engine
