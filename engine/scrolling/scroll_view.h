#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "engine/scrolling/scroll_axis.h"
#include "engine/widgets/panel.h"

namespace engine {

enum class ScrollDirection { kNone, kVertical, kHorizontal, kBoth };
enum class ScrollEvent { kAtTop, kAtBottom, kOther };

// A panel that shows a part of its larger content; touchable from the start.
//
// All operations on children act on the content. Its position is the offset: (0, 0) shows its bottom left, and all
// other offsets are negative. The owner may also position the content or run actions on it: the view then lets go.
//
// A drag may begin on a widget inside, which gets "cancelled"; of nested views it goes to the one whose axis it
// follows best. The view's own handler hears the touches that no widget inside took, drags too. A finger that only
// stops fast content is no tap: it ends as "cancelled". A plain listener inside is asked before the view, also where
// its node is clipped away (IsHit knows); when it claims and swallows, the view never hears of that touch. So icons
// by which the view shall be dragged are widgets, or do not swallow.
class ScrollView : public Panel {
public:
    explicit ScrollView(Size size = {}, ScrollDirection direction = ScrollDirection::kVertical);

    Node& Content() const { return *m_content; }
    Size ContentSize() const { return m_content->GetSize(); }
    // The content is never smaller than the view. When the size of either changes, the top left comes into view.
    void SetContentSize(Size size);

    ScrollDirection Direction() const { return m_direction; }  // in which a finger moves it
    void SetDirection(ScrollDirection direction) { m_direction = direction; }
    bool Bounces() const { return m_bounces; }  // it can be pulled beyond its ends and springs back; off at first
    void SetBounces(bool bounces) { m_bounces = bounces; }

    Vec2 Offset() const { return m_content->Position(); }
    Vec2 SmallestOffset() const;               // shows the top right
    Vec2 LargestOffset() const { return {}; }  // shows the bottom left

    // At once, or at an even speed within the seconds; never beyond the ends.
    void ScrollTo(Vec2 offset, float seconds = 0);
    void ScrollToPercent(float percent, float seconds = 0);  // along its direction; 0 is the top or the left
    void JumpToTop() { ScrollTo({Offset().x, SmallestOffset().y}); }
    void JumpToBottom() { ScrollTo({Offset().x, 0}); }

    // Hears of each move of the content, whoever made it, and of each step of ScrollTo even when that has no way to
    // go; not of a change of size.
    void OnScroll(std::function<void(ScrollEvent)> handler);

    // For an owner that routes touches itself, to a view that is not touchable: moves the content and calls no touch
    // handler. Answers whether the view follows this finger, which it does when the touch began on it.
    bool Feed(TouchPhase phase, const Touch& touch);
    bool IsDragging() const { return m_finger && m_finger->drags; }

    void onExit() override;
    bool onTouchBegan(Touch& touch) override;
    void onTouchMoved(Touch& touch) override;
    void onTouchEnded(Touch& touch) override;
    void onTouchCancelled(Touch& touch) override;

protected:
    // For a kind that decides itself when a touch is a drag: the content follows the finger from where it is now.
    void StartDrag(const Touch& touch);
    bool IsPressed() const { return m_finger.has_value(); }
    bool IsTap() const { return m_finger && m_finger->still && !m_finger->caught; }  // the touch under way, so far
    void SetContentSizeInPlace(Size size);  // keeps the distance from the top left, as far as the ends allow
    void CopyScrollViewFrom(const ScrollView& other);

    virtual void onPressed(const Touch&) {}  // on the view or on a widget inside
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
        bool caught = false;  // it stopped fast content and has not dragged since
        bool still = true;
        bool drags = false;
        Vec2 point;  // in the world, up to which the content has followed
        // Its way and the time that took, both fading, so that their quotient is its recent speed.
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
    float Pull(const Touch& touch) const;
    bool WinsDrag(Widget& touched, const Touch& touch) const;

    // Motion
    Vec2 Axes() const;  // 1 for each along which a finger moves it, else 0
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
    bool m_placing = false;                                             // the view itself is changing the content
    std::shared_ptr<std::function<void(ScrollEvent)>> m_scrollHandler;  // shared with the call under way

    std::optional<Finger> m_finger;
    std::optional<Vec2> m_speed;  // while it moves by itself
    std::optional<TimedMove> m_timedMove;
};

}  // namespace engine
