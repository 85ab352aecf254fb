/*
 * Brings a mail row to rest when the finger leaves it: a tap goes to onTapped, and whatever else
 * ends a touch goes to Snap, which slides to the nearer end and reports an open row through
 * onOpened.
 */
#include "client/ui/mail/mail_cell.h"

#include "engine/base/callback.h"

using namespace engine;

namespace {

constexpr float kSlideSeconds = 0.2f;

}  // namespace

bool CGameMailCell::IsOpen() const {
    // With a smallest offset of -120 the row counts as open from -60 on. Without the first test, a
    // row with nothing to slide would count as open, as 0 <= 0.
    return SmallestOffset().x < 0 && Offset().x <= SmallestOffset().x / 2;
}

void CGameMailCell::MoveToLeft(bool animated) {
    ScrollTo(LargestOffset(), animated ? kSlideSeconds : 0);
}

void CGameMailCell::MoveToRight() {
    ScrollTo(SmallestOffset(), kSlideSeconds);
}

void CGameMailCell::onTouchEnded(Touch& touch) {
    const bool tapped = IsTap() && IsHit(touch.point);
    ScrollView::onTouchEnded(touch);
    if (tapped) {
        CallCopy(onTapped);
    } else {
        Snap();
    }
}

void CGameMailCell::onTouchCancelled(Touch& touch) {
    ScrollView::onTouchCancelled(touch);
    Snap();
}

// A drag may begin on the button.
void CGameMailCell::onTouchBelow(Widget& touched, TouchPhase phase, Touch& touch) {
    // Asked before and after the base class, so that only the call that ends a drag snaps the row.
    const bool dragged = IsDragging();
    ScrollView::onTouchBelow(touched, phase, touch);
    if (dragged && !IsDragging()) Snap();
}

Ref<Widget> CGameMailCell::cloneSelf() const {
    const Ref<CGameMailCell> copy = create<CGameMailCell>(GetSize());
    copy->CopyScrollViewFrom(*this);
    return copy;
}

void CGameMailCell::Snap() {
    if (!IsOpen()) return MoveToLeft();
    MoveToRight();
    CallCopy(onOpened);
}
