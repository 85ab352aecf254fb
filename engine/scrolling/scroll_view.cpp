/*
 * Moves a content node behind a clipping panel and reports its moves. The node's position is the
 * only record of the offset. A timed move from ScrollTo and free movement at m_speed both advance
 * in animate, the timed move first, and reach the node through PlaceContent. While m_placing is
 * set, ContentNode keeps quiet, so it passes on only changes made by others. Report comes last in
 * each step, because it runs the owner's code, which may change or release the view.
 */
#include "engine/scrolling/scroll_view.h"

#include <algorithm>
#include <utility>

namespace engine {

// Tells its view when others change the content.
class ScrollView::ContentNode : public Node {
protected:
    void onMoved() override {
        ScrollView* view = ViewToTell();
        if (!view) return;
        view->StopMoving();
        view->Report();
    }

    void onResized() override {
        ScrollView* view = ViewToTell();
        if (!view) return;
        view->m_fittedView = {};  // otherwise the new size would look unchanged
        view->SetContentSize(GetSize());
    }

private:
    // Null without a ScrollView as parent, and during the view's own changes. Otherwise each step
    // of a movement would stop that movement.
    ScrollView* ViewToTell() const {
        auto* view = dynamic_cast<ScrollView*>(Parent());
        return view && !view->m_placing ? view : nullptr;
    }
};

ScrollView::ScrollView(Size size, ScrollDirection direction)
    : m_content(create<ContentNode>()), m_direction(direction) {
    AddHolder(m_content);
    SetClips(true);
    SetTouchable(true);
    PrepareFollower();
    SetSize(size);
}

void ScrollView::SetContentSize(Size size) {
    m_wantedSize = size;
    FitContent(false);
}

void ScrollView::SetContentSizeInPlace(Size size) {
    m_wantedSize = size;
    FitContent(true);
}

Vec2 ScrollView::SmallestOffset() const {
    // A view 100 wide with content 250 wide gives 100 - 250 = -150. Content that just fills the
    // view gives 0 and can't scroll.
    return {std::min(0.0f, Width() - m_content->Width()), std::min(0.0f, Height() - m_content->Height())};
}

void ScrollView::ScrollTo(Vec2 offset, float seconds) {
    StopMoving();
    if (seconds > 0) {
        // Nothing moves yet; animate carries the move out, and each of its steps reports.
        m_timedMove = TimedMove{Offset(), Clamped(offset), seconds};
        SetAnimating(true);
        return;
    }
    PlaceContent(Clamped(offset));
    Report();
}

void ScrollView::ScrollToPercent(float percent, float seconds) {
    const float share = percent > 0 ? percent / 100 : 0;  // also for the result of a division by zero pages
    // The y axis runs the other way, as the top is the smallest offset. With a smallest offset of
    // (-200, -300), 25 percent gives x = -50 and y = -225. An axis across the direction then gets
    // its present offset back.
    Vec2 offset = SmallestOffset() * Vec2{share, 1 - share};
    if (m_direction == ScrollDirection::kVertical) offset.x = Offset().x;
    if (m_direction == ScrollDirection::kHorizontal) offset.y = Offset().y;
    ScrollTo(offset, seconds);
}

void ScrollView::OnScroll(std::function<void(ScrollEvent)> handler) {
    m_scrollHandler = handler ? std::make_shared<decltype(handler)>(std::move(handler)) : nullptr;
}

void ScrollView::onResized() {
    Panel::onResized();
    FitContent(false);
}

void ScrollView::animate(float seconds) {
    if (seconds <= 0) return;
    if (IsDragging()) m_finger->Clock(seconds);
    if (m_timedMove) {
        StepTimedMove(seconds);
    } else if (m_speed) {
        Coast(seconds);
    }
    // This is checked after the step, which may just have ended the movement.
    if (!IsDragging() && !m_timedMove && !m_speed) SetAnimating(false);
}

Ref<Widget> ScrollView::cloneSelf() const {
    const Ref<ScrollView> copy = create<ScrollView>();
    copy->CopyScrollViewFrom(*this);
    return copy;
}

void ScrollView::CopyScrollViewFrom(const ScrollView& other) {
    CopyPanelFrom(other);
    // The wanted size is copied, not the content's present size, which may be larger only because
    // the view is. It follows the panel's copy, since fitting uses the view's own size.
    SetContentSize(other.m_wantedSize);
    m_direction = other.m_direction;
    m_bounces = other.m_bounces;
}

Vec2 ScrollView::Axes() const {
    const bool both = m_direction == ScrollDirection::kBoth;
    return {both || m_direction == ScrollDirection::kHorizontal ? 1.0f : 0.0f,
            both || m_direction == ScrollDirection::kVertical ? 1.0f : 0.0f};
}

Vec2 ScrollView::Clamped(Vec2 offset) const {
    const Vec2 smallest = SmallestOffset();
    return {std::min(0.0f, std::max(smallest.x, offset.x)), std::min(0.0f, std::max(smallest.y, offset.y))};
}

void ScrollView::FitContent(bool inPlace) {
    const Size size{std::max(m_wantedSize.width, Width()), std::max(m_wantedSize.height, Height())};
    // The view's size counts too: when it grows from 100 to 150 in front of content 400 high, the
    // content keeps its size, but the offset of the top changes from -300 to -250.
    if (size == ContentSize() && GetSize() == m_fittedView) return;
    // The height of the content's top edge within the view. At offset -300 and height 400 it is
    // 100, so growing in place to 500 gives the offset 100 - 500 = -400.
    const float top = Offset().y + m_content->Height();
    m_fittedView = GetSize();
    m_placing = true;
    m_content->SetSize(size);
    m_placing = false;

    // A change in place lets a running movement go on.
    if (!inPlace) StopMoving();
    PlaceContent(inPlace ? Clamped({Offset().x, top - size.height}) : Vec2{0, SmallestOffset().y});
}

void ScrollView::PlaceContent(Vec2 offset) {
    m_placing = true;
    m_content->SetPosition(offset);
    m_placing = false;
}

void ScrollView::StopMoving() {
    m_speed.reset();
    m_timedMove.reset();
}

void ScrollView::Coast(float seconds) {
    const Vec2 before = Offset();
    ScrollAxis::Motion x{before.x}, y{before.y};
    // An axis that a finger can't move keeps its offset and gets speed 0 from the initial values
    // above.
    if (Axes().x != 0) x = Across().Coasted({before.x, m_speed->x}, seconds);
    if (Axes().y != 0) y = Upright().Coasted({before.y, m_speed->y}, seconds);
    m_speed = Vec2{x.speed, y.speed};
    // Coasted returns exactly 0 for content at rest, so this comparison is enough to end the
    // movement.
    if (*m_speed == Vec2{}) m_speed.reset();
    PlaceContent({x.offset, y.offset});
    if (Offset() != before) Report();
}

void ScrollView::StepTimedMove(float seconds) {
    constexpr float kRounding = 1e-4f;  // so that a time of whole frames doesn't take one frame more
    TimedMove& move = *m_timedMove;
    move.passed += seconds;
    const bool arrived = move.passed >= move.seconds - kRounding;
    // Clamped again, because the content or the view may have changed size since ScrollTo.
    const Vec2 to = Clamped(move.to);
    PlaceContent(arrived ? to : Mix(move.from, to, move.passed / move.seconds));
    // Cleared before the report, so that a new ScrollTo from the handler isn't wiped out.
    if (arrived) m_timedMove.reset();
    Report();
}

void ScrollView::Report() {
    const Ref<ScrollView> alive(this);
    const bool running = IsRunning();
    onScrolled();
    // This copy keeps the function alive when it replaces itself through OnScroll while it runs.
    const auto handler = m_scrollHandler;
    if (!handler || (running && !IsRunning())) return;  // the handler's owner may have been destroyed with the view

    ScrollEvent event = ScrollEvent::kOther;
    if (m_direction != ScrollDirection::kHorizontal) {
        if (Offset().y >= 0) event = ScrollEvent::kAtBottom;
        // Checked last, so content that just fills the view, where both conditions hold at 0,
        // reports kAtTop.
        if (Offset().y <= SmallestOffset().y) event = ScrollEvent::kAtTop;
    }
    (*handler)(event);
}

}  // namespace engine
