#pragma once

#include <string_view>

#include "engine/pictures/frame.h"
#include "engine/tree/node.h"

namespace engine {

// A node that shows a frame; anchored in its middle.
//
// It takes the size of each frame it is given. A size set later only changes where it is hit: the picture stays as
// it is at the lower left. Built from an unknown name it is empty; the factories give null instead.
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

    void SetFlipped(bool flipped) { m_flipped = flipped; }  // the picture from left to right; not the children
    void StretchTo(Size size);                              // by its scale

protected:
    void draw(Canvas& canvas, const Paint& paint) const override;

private:
    Frame m_frame;
    bool m_flipped = false;
};

}  // namespace engine
