#pragma once

#include <string_view>

#include "engine/pictures/frame.h"
#include "engine/tree/node.h"

namespace engine {

// A node that shows a frame. Anchored in its middle.
//
// It takes the size of every frame that it is given. A size set later changes only the area that can be hit; the
// picture stays at the lower left. Made from an unknown name, it is empty; the factories give null instead.
class Sprite : public Node {
public:
    explicit Sprite(Frame frame = {});
    explicit Sprite(std::string_view frameName);
    static Ref<Sprite> FromFrame(std::string_view name);
    static Ref<Sprite> FromFile(const std::string& file);

    const Frame& GetFrame() const { return m_frame; }
    // False for an empty or unknown frame, which changes nothing.
    bool SetFrame(Frame frame);
    bool SetFrame(std::string_view name);

    // mirrors the picture from left to right, but not the children
    void SetFlipped(bool flipped) { m_flipped = flipped; }
    void StretchTo(Size size);  // through its scale

protected:
    void draw(Canvas& canvas, const Paint& paint) const override;

private:
    Frame m_frame;
    bool m_flipped = false;
};

}  // namespace engine
