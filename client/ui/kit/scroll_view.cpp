#include "client/ui/kit/scroll_view.h"

#include <cmath>

using namespace engine;

void CGameScrollView::onTouchMoved(Touch& touch) {
    if (Drags(*this, touch)) {
        ScrollView::onTouchMoved(touch);
    } else {
        Panel::onTouchMoved(touch);
    }
}

void CGameScrollView::onTouchBelow(Widget& touched, TouchPhase phase, Touch& touch) {
    if (phase != TouchPhase::kMoved || Drags(touched, touch)) ScrollView::onTouchBelow(touched, phase, touch);
}

// A sweep across a vertical list counts too: it is no tap either.
bool CGameScrollView::PassesThreshold(const Touch& touch) const {
    if (Direction() == ScrollDirection::kNone) return false;
    if (std::abs(touch.Way().x) >= threshold.x) return true;
    return Direction() != ScrollDirection::kHorizontal && std::abs(touch.Way().y) >= threshold.y;
}

// Begins the drag at the right moment.
bool CGameScrollView::Drags(Widget& touched, const Touch& touch) {
    if (IsPressed() && !IsDragging() && PassesThreshold(touch)) {
        StartDrag(touch);
        if (IsDragging() && &touched != this) touched.GiveUpTouch();
    }
    return IsDragging();
}
