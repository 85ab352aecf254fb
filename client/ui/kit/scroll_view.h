#pragma once

#include "engine/scrolling/scroll_view.h"

constexpr float SCROLLVIEWMOVE = 100;

// A scroll view that doesn't move until the finger has moved quite far, and follows it from there. So a careless tap on
// one of its items doesn't become a drag.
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
