#pragma once

#include "engine/scrolling/scroll_view.h"

constexpr float SCROLLVIEWMOVE = 100;

// A scroll view that stands still until the finger has gone a good way, and follows it from there: so even a
// careless tap on one of its items is no drag.
class CGameScrollView : public engine::ScrollView {
public:
    using ScrollView::ScrollView;

    engine::Vec2 threshold{SCROLLVIEWMOVE, SCROLLVIEWMOVE};  // in the world

    void onTouchMoved(engine::Touch& touch) override;

protected:
    void onTouchBelow(Widget& touched, engine::TouchPhase phase, engine::Touch& touch) override;

private:
    bool PassesThreshold(const engine::Touch& touch) const;
    bool Drags(Widget& touched, const engine::Touch& touch);
};
