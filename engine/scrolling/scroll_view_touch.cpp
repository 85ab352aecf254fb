// How a scroll view follows a finger.
#include <algorithm>
#include <cmath>

#include "engine/input/touch_dispatcher.h"
#include "engine/scrolling/scroll_view.h"
#include "engine/tree/clock.h"

namespace engine {

namespace {

constexpr float kSlop = 12;              // how far, in the world, a finger moves before the content follows it
constexpr float kTapReach = 100;         // how far, across and up, it may stray where nothing follows, and still tap
constexpr float kMemorySeconds = 0.04f;  // after this time a finger's past movement has lost two thirds of its weight
constexpr float kSlowestFling = 80;
constexpr float kFastestFling = 5000;
constexpr float kCatchingSpeed = 200;  // a finger on faster content is meant to stop it

ScrollView* ViewAtOrAbove(Node* node) {
    for (; node; node = node->Parent()) {
        if (auto* view = dynamic_cast<ScrollView*>(node)) return view;
    }
    return nullptr;
}

// The distance, in the world, that a touch has moved along some axes of a view.
float WayAlong(Vec2 axes, const Touch& touch, const Node& view) {
    const Transform toWorld = view.ToWorldSpace();
    return toWorld.Direction(toWorld.Inverse().Direction(touch.Way()) * axes).Length();
}

}  // namespace

void ScrollView::Finger::Clock(float frameSeconds) {
    const float kept = std::exp(-frameSeconds / kMemorySeconds);
    way = way * kept;
    seconds = (seconds + frameSeconds) * kept;
    movedThisFrame = false;
}

bool ScrollView::Feed(TouchPhase phase, const Touch& touch) {
    if (phase == TouchPhase::kBegan && IsShown() && IsHit(touch.point)) Press(touch);
    if (!Follows(touch)) return false;
    if (phase == TouchPhase::kMoved) Move(*this, touch);
    if (phase == TouchPhase::kEnded || phase == TouchPhase::kCancelled) Release(phase == TouchPhase::kEnded);
    return true;
}

// A list that is filled again loses the widget through which it hears of a touch. From then on the view's own listener
// tells of that finger, which may still drag but no longer taps.
void ScrollView::PrepareFollower() {
    const auto feed = [this](TouchPhase phase) {
        return [this, phase](Touch& touch) {
            if (m_finger && m_finger->lostWidget) Feed(phase, touch);
        };
    };
    m_follower = &ListenToOwnTouches();
    m_follower->enabled = false;  // it never claims a touch itself
    m_follower->moved = feed(TouchPhase::kMoved);
    m_follower->ended = feed(TouchPhase::kEnded);
    m_follower->cancelled = feed(TouchPhase::kCancelled);
}

bool ScrollView::GoesOnWithout(const Widget& touched) {
    if (touched.IsRunning() || !IsRunning()) return false;
    if (!TouchDispatcher::Get().Give(*m_follower, m_finger->id)) return false;
    m_finger->lostWidget = true;
    m_finger->still = false;
    return true;
}

void ScrollView::onExit() {
    Panel::onExit();
    if (m_finger) Release(false);
}

bool ScrollView::onTouchBegan(Touch& touch) {
    Press(touch);
    return Panel::onTouchBegan(touch);
}

void ScrollView::onTouchMoved(Touch& touch) {
    Panel::onTouchMoved(touch);
    Feed(TouchPhase::kMoved, touch);
}

// The view ends its touch before it calls the handler, which may scroll the view somewhere else.
void ScrollView::onTouchEnded(Touch& touch) {
    const bool caught = Follows(touch) && m_finger->caught;
    Feed(TouchPhase::kEnded, touch);
    if (caught) {
        Panel::onTouchCancelled(touch);
    } else {
        Panel::onTouchEnded(touch);
    }
}

void ScrollView::onTouchCancelled(Touch& touch) {
    Feed(TouchPhase::kCancelled, touch);
    Panel::onTouchCancelled(touch);
}

void ScrollView::onTouchBelow(Widget& touched, TouchPhase phase, Touch& touch) {
    Panel::onTouchBelow(touched, phase, touch);
    if (phase == TouchPhase::kBegan) {
        if (IsTouchable()) Press(touch);
        // A view inside keeps the touch, which may still become a drag along its own axis.
        if (Follows(touch) && m_finger->caught && !dynamic_cast<ScrollView*>(&touched)) touched.GiveUpTouch();
    } else if (Follows(touch) && phase == TouchPhase::kMoved) {
        Move(touched, touch);
    } else if (Follows(touch)) {
        if (phase == TouchPhase::kCancelled && GoesOnWithout(touched)) return;
        const bool caught = m_finger->caught;
        Release(phase == TouchPhase::kEnded);
        if (caught && touched.IsRunning()) touched.GiveUpTouch();
    }
}

// A timed movement continues under a finger that doesn't drag, so that a page never stops halfway.
void ScrollView::Press(const Touch& touch) {
    if (m_finger && !Follows(touch)) return;
    m_finger.emplace(Finger{});
    m_finger->id = touch.finger;
    m_finger->caught = m_speed && m_speed->Length() > kCatchingSpeed && Offset() == Clamped(Offset());
    m_speed.reset();
    onPressed(touch);
}

void ScrollView::StartDrag(const Touch& touch) {
    if (!m_finger) Press(touch);
    if (!Follows(touch)) return;
    m_finger->drags = true;
    m_finger->still = m_finger->caught = false;
    m_finger->point = touch.point;
    SetAnimating(true);
    for (ScrollView* above = ViewAtOrAbove(Parent()); above; above = ViewAtOrAbove(above->Parent())) {
        if (above->Follows(touch)) above->Release(false);
    }
}

void ScrollView::Move(Widget& touched, const Touch& touch) {
    const Ref<ScrollView> alive(this);
    if (!IsRunning()) return;  // a handler of this movement has replaced the scene
    if (std::abs(touch.Way().x) + std::abs(touch.Way().y) > kTapReach) m_finger->still = false;
    if (!IsDragging()) {
        if (!WinsDrag(touched, touch)) {
            // Where nothing follows, a long way is no tap on a widget either.
            const bool isView = dynamic_cast<ScrollView*>(&touched) != nullptr;
            if (!isView && WayAlong(Axes(), touch, *this) > kTapReach) touched.GiveUpTouch();
            return;
        }
        StartDrag(touch);
        // from where it was when it had moved far enough
        if (const float pull = Pull(touch); pull > kSlop) m_finger->point = Mix(touch.start, touch.point, kSlop / pull);
        if (&touched != this) touched.GiveUpTouch();
        if (!IsDragging() || !IsRunning()) return;
    }

    const Vec2 step = ToWorldSpace().Inverse().Direction(touch.point - m_finger->point) * Axes();
    m_finger->point = touch.point;
    if (!(step.Length() > 0)) return;  // a view with scale 0 gives not-a-number
    m_finger->way = m_finger->way + step;
    m_finger->movedThisFrame = true;

    const Vec2 before = Offset();
    StopMoving();
    PlaceContent({step.x != 0 ? Across().Dragged(before.x, step.x) : before.x,
                  step.y != 0 ? Upright().Dragged(before.y, step.y) : before.y});
    if (Offset() != before) Report();
}

void ScrollView::Release(bool flings) {
    Finger finger = *m_finger;
    m_finger.reset();
    if (m_timedMove) return;

    if (finger.movedThisFrame) finger.Clock(FrameInterval());
    const float speed = flings && finger.seconds > 0 ? finger.way.Length() / finger.seconds : 0;
    // Also without speed, because the content may have to spring back.
    m_speed = speed < kSlowestFling ? Vec2{} : finger.way * (std::min(speed, kFastestFling) / finger.way.Length());
    SetAnimating(true);
}

// The distance that the finger has moved, in the world, in those directions in which the content can follow: now, or
// also once the finger turns back.
float ScrollView::Pull(const Touch& touch, bool alsoAtEnds) const {
    const Vec2 way = ToWorldSpace().Inverse().Direction(touch.Way());
    const auto isFree = [&](float step, float offset, float smallest) {
        return smallest < 0 && (m_bounces || alsoAtEnds || (step < 0 ? offset > smallest : offset < 0));
    };
    Vec2 free = Axes();
    if (!isFree(way.x, Offset().x, SmallestOffset().x)) free.x = 0;
    if (!isFree(way.y, Offset().y, SmallestOffset().y)) free.y = 0;
    return WayAlong(free, touch, *this);
}

// Among the views around the touched widget, the one that is pulled the furthest. Among equals it is the innermost.
// When none can follow, a finger that has gone too far for a tap drags a view at its end, which follows it back.
bool ScrollView::WinsDrag(Widget& touched, const Touch& touch) const {
    for (const bool alsoAtEnds : {false, true}) {
        const ScrollView* winner = nullptr;
        float most = alsoAtEnds ? kTapReach : kSlop;
        for (ScrollView* view = ViewAtOrAbove(&touched); view; view = ViewAtOrAbove(view->Parent())) {
            if (!view->Follows(touch)) continue;
            if (view->IsDragging()) return false;
            if (const float pull = view->Pull(touch, alsoAtEnds); pull > most) {
                most = pull;
                winner = view;
            }
        }
        if (winner) return winner == this;
    }
    return false;
}

}  // namespace engine
