#pragma once

#include <string_view>

#include "engine/pictures/frame.h"
#include "engine/tree/gauge.h"
#include "engine/tree/node.h"

namespace engine {

// A node that shows a share of a frame, cut off and not squeezed. Anchored in its middle. It begins at 0 percent.
class Progress : public Node, public Gauge {
public:
    // The two round kinds begin at twelve o'clock.
    enum class Fill { kFromLeft, kFromRight, kFromBottom, kFromTop, kClockwise, kAnticlockwise };

    explicit Progress(std::string_view frameName, Fill fill = Fill::kFromLeft);
    static Ref<Progress> FromFrame(std::string_view name, Fill fill = Fill::kFromLeft);  // null for an unknown frame

    bool SetFrame(std::string_view name);  // takes the frame's size; false for an unknown frame, which changes nothing

protected:
    void draw(Canvas& canvas, const Paint& paint) const override;

private:
    void DrawSector(Canvas& canvas, const Paint& paint, float share) const;

    const Fill m_fill;
    Frame m_frame;
};

}  // namespace engine
