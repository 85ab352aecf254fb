#pragma once

#include <functional>

#include "engine/scrolling/scroll_view.h"

// A row of the mailbox. It slides to the left, under the finger or by itself, and shows the button behind its right
// edge. It is wider than its view, so it leaves vertical drags to the list around it.
class CGameMailCell : public engine::ScrollView {
public:
    explicit CGameMailCell(engine::Size size) : ScrollView(size, engine::ScrollDirection::kHorizontal) {}

    bool IsOpen() const;  // at least half of the way
    void MoveToLeft(bool animated = true);
    void MoveToRight();

    std::function<void()> onTapped;  // neither a drag nor on its button
    std::function<void()> onOpened;  // by a drag

protected:
    void onTouchEnded(engine::Touch& touch) override;
    void onTouchCancelled(engine::Touch& touch) override;
    void onTouchBelow(Widget& touched, engine::TouchPhase phase, engine::Touch& touch) override;
    engine::Ref<Widget> cloneSelf() const override;

private:
    void Snap();
};
