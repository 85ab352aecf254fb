#pragma once

#include <optional>
#include <string_view>

#include "engine/pictures/frame.h"
#include "engine/widgets/widget.h"

namespace engine {

// A widget that groups others. Anchored at its bottom left. It shows nothing until it gets a fill or a background.
class Panel : public Widget {
public:
    explicit Panel(Size size = {}, Color fill = kTransparent);

    void SetFill(Color fill) { m_fill = fill; }
    // Cut in nine to the panel's size and drawn over the fill. False for an unknown frame, which changes nothing.
    bool SetBackground(std::string_view frameName, std::optional<Rect> centre = {});
    bool IsBare() const { return m_fill.a == 0 && !m_background; }

protected:
    void draw(Canvas& canvas, const Paint& paint) const override;
    Ref<Widget> cloneSelf() const override;
    void CopyPanelFrom(const Panel& other);

private:
    Color m_fill;
    Frame m_background;
};

}  // namespace engine
