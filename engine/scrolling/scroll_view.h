#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "engine/scrolling/scroll_axis.h"
#include "engine/widgets/panel.h"

namespace engine {

enum class ScrollDirection { kNone, kVertical, kHorizontal, kBoth };
enum class ScrollEvent { kAtTop, kAtBottom, kOther };

// A panel that shows a part of its larger content. It can be touched from the start.
//
// All operations on children act on the content. The content's position is the offset: (0, 0) shows its bottom left,
// and all other offsets are negative. The owner may also move the content or run actions on it; the view then stops its
// own movement.
//
// A drag may begin on a widget inside, which then gets "cancelled"; it goes on when that widget is removed. Among
// nested views, the one whose axis matches best follows the drag. The view's own handler hears all touches that no
// widget inside took, including drags. A finger that only stops fast content doesn't count as a tap and ends as
// "cancelled". A plain listener inside is called before the view, even where its node is clipped (check with IsHit).
// When it claims and swallows a touch, the view doesn't hear of it. So icons that should not block dragging must be
// widgets, or must not swallow touches.
class ScrollView : public Panel {
public:
    explicit ScrollView(Size size = {}, ScrollDirection direction = ScrollDirection::kVertical);

    Node& Content() const { return *m_content; }
    Size ContentSize() const { return m_content->GetSize(); }
    // The content is never smaller than the view. When the size of either changes, the top left becomes visible.
    void SetContentSize(Size size);

    ScrollDirection Direction() const { return m_direction; }  // in which a finger can move it
    void SetDirection(ScrollDirection direction) { m_direction = direction; }
    // the content can be pulled beyond its ends and springs back; off at first
    bool Bounces() const { return m_bounces; }
    void SetBounces(bool bounces) { m_bounces = bounces; }

    Vec2 Offset() const { return m_content->Position(); }
    Vec2 SmallestOffset() const;               // shows the top right
    Vec2 LargestOffset() const { return {}; }  // shows the bottom left

    // Moves at once, or evenly within the given seconds, but never beyond the ends.
    void ScrollTo(Vec2 offset, float seconds = 0);
    void ScrollToPercent(float percent, float seconds = 0);  // along its direction; 0 is the top or the left
    void JumpToTop() { ScrollTo({Offset().x, SmallestOffset().y}); }
    void JumpToBottom() { ScrollTo({Offset().x, 0}); }

    // Called for each move of the content, whatever caused it, and for each step of ScrollTo even when there is nothing
    // to scroll. It isn't called for a change of size.
    void OnScroll(std::function<void(ScrollEvent)> handler);

    // For an owner that passes touches on itself, to a view that can't be touched directly. Moves the content and calls
    // no touch handler. Returns whether the view follows this finger, which it does when the touch began on it.
    bool Feed(TouchPhase phase, const Touch& touch);
    bool IsDragging() const { return m_finger && m_finger->drags; }

    void onExit() override;
    bool onTouchBegan(Touch& touch) override;
    void onTouchMoved(Touch& touch) override;
    void onTouchEnded(Touch& touch) override;
    void onTouchCancelled(Touch& touch) override;

protected:
    // For subclasses that decide themselves when a touch is a drag. The content follows the finger from its current
    // position.
    void StartDrag(const Touch& touch);
    bool IsPressed() const { return m_finger.has_value(); }
    bool IsTap() const { return m_finger && m_finger->still && !m_finger->caught; }  // the current touch, so far
    void SetContentSizeInPlace(Size size);  // keeps the distance from the top left as far as the ends allow
    void CopyScrollViewFrom(const ScrollView& other);

    virtual void onPressed(const Touch&) {}  // on the view or on a widget inside it
    virtual void onScrolled() {}             // before the scroll handler

    void onTouchBelow(Widget& touched, TouchPhase phase, Touch& touch) override;
    void onResized() override;
    void animate(float seconds) override;
    const Node& childHost() const override { return *m_content; }
    Ref<Widget> cloneSelf() const override;

private:
    class ContentNode;

    // The one finger that the view follows.
    struct Finger {
        int id = 0;
        bool caught = false;  // it stopped fast content and hasn't dragged since
        bool still = true;
        bool drags = false;
        bool lostWidget = false;  // on which it came down, and through which the view heard of it
        Vec2 point;               // in the world; the content has followed up to this point
        // The distance and time of the recent movement. Both fade, so their quotient is the recent speed.
        Vec2 way;
        float seconds = 0;
        bool movedThisFrame = false;

        void Clock(float frameSeconds);
    };

    struct TimedMove {
        Vec2 from;
        Vec2 to;
        float seconds = 0;
        float passed = 0;
    };

    // Touches: scroll_view_touch.cpp
    bool Follows(const Touch& touch) const { return m_finger && m_finger->id == touch.finger; }
    void Press(const Touch& touch);
    void Move(Widget& touched, const Touch& touch);
    void Release(bool flings);
    void PrepareFollower();
    bool GoesOnWithout(const Widget& touched);  // false when the touch has ended for the view too
    float Pull(const Touch& touch, bool alsoAtEnds = false) const;
    bool WinsDrag(Widget& touched, const Touch& touch) const;

    // Motion
    Vec2 Axes() const;  // 1 for each axis along which a finger can move it, otherwise 0
    ScrollAxis Across() const { return {SmallestOffset().x, Width(), m_bounces}; }
    ScrollAxis Upright() const { return {SmallestOffset().y, Height(), m_bounces}; }
    Vec2 Clamped(Vec2 offset) const;
    void FitContent(bool inPlace);
    void PlaceContent(Vec2 offset);
    void StopMoving();
    void Coast(float seconds);
    void StepTimedMove(float seconds);
    void Report();

    const Ref<Node> m_content;
    Size m_wantedSize;
    Size m_fittedView;  // the view's size when the content was last fitted to it
    ScrollDirection m_direction;
    bool m_bounces = false;
    // true while the view itself changes the content
    bool m_placing = false;
    std::shared_ptr<std::function<void(ScrollEvent)>> m_scrollHandler;  // shared with the current call

    TouchListener* m_follower = nullptr;  // hears a touch whose widget has left
    std::optional<Finger> m_finger;
    std::optional<Vec2> m_speed;  // while it moves by itself
    std::optional<TimedMove> m_timedMove;
};

}  // namespace engine
