#pragma once

#include <optional>
#include <string_view>

#include "engine/pictures/frame.h"
#include "engine/tree/node.h"

namespace engine {

// A frame that fills the node's size while its corners keep theirs. Anchored in its middle. The centre is the part that
// stretches, measured from the frame's top left. Anything beyond the frame is cut off.
class NineSlice : public Node {
public:
    NineSlice(std::string_view frameName, Size size, std::optional<Rect> centre = {});
    static Ref<NineSlice> FromFrame(std::string_view name, Size size, std::optional<Rect> centre = {});

    bool SetFrame(std::string_view name);  // keeps size and centre; false for an unknown frame

protected:
    void draw(Canvas& canvas, const Paint& paint) const override;

private:
    Frame m_frame;
    std::optional<Rect> m_centre;
};

}  // namespace engine
