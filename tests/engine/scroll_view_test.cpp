/*
 * Drives scroll views with simulated fingers and compares the content's offset, the touch phases
 * that widgets hear and the taps they count. The offset is the place of the content's lower left
 * corner and y grows upwards, so a view of 300 on content of 2000 is at its top at -1700 and at
 * its bottom at 0. A finger first has to use up the slop; from then on the content follows it, and
 * it may glide on after a quick lift.
 */
#include "engine/scrolling/scroll_view.h"

#include <cmath>
#include <vector>

#include "engine/scrolling/list_view.h"
#include "tests/engine/engine_test.h"

using namespace engine;

namespace {

using Phases = std::vector<TouchPhase>;
constexpr TouchPhase kBegan = TouchPhase::kBegan, kMoved = TouchPhase::kMoved, kEnded = TouchPhase::kEnded,
                     kCancelled = TouchPhase::kCancelled;
// The way a finger goes before content follows. It is lost to the drag, so a slide of 100 scrolls
// by 88.
constexpr float kSlop = 12;

void Record(Widget& widget, Phases& heard) {
    widget.OnTouch([&heard](Widget&, TouchPhase phase, const Touch&) {
        // A run of moves is kept as one entry, so the lists do not depend on the number of steps.
        // A move needs an entry before it, which the begin of the touch supplies.
        if (phase != kMoved || heard.back() != kMoved) heard.push_back(phase);
    });
}

// A view from (100, 100) to (400, 400) on content that is 2000 high.
class ScrollViewTest : public EngineTest {
protected:
    ScrollViewTest() { view.SetContentSize({300, 2000}); }

    // The finger rests before it is lifted, so nothing glides on.
    void Slide(Vec2 from, Vec2 to) {
        host.Press(from);
        for (const float share : {0.25f, 0.5f, 1.0f}) host.Move(Mix(from, to, share));
        host.Wait(0.3f);
        host.Lift(to);
    }
    // The distance from the top: 0 there, 1700 at the bottom, and negative while bouncing content
    // is pulled past its top.
    float Scrolled() const { return view.Offset().y - view.SmallestOffset().y; }
    // Covers the whole content, so a finger anywhere in the view lands on it.
    Panel& PutRow() { return view.Put<Panel>(At(0, 0), view.ContentSize()); }

    ScrollView& view = scene->Put<ScrollView>(At(100, 100), Size{300, 300});
    Phases heard;
};

TEST_F(ScrollViewTest, ContentIsNeverSmallerThanTheViewAndShowsItsTopWhenResized) {
    EXPECT_EQ(view.Offset(), (Vec2{0, -1700}));
    view.JumpToBottom();
    view.SetContentSize({300, 2000});
    EXPECT_EQ(view.Offset(), Vec2{}) << "a refresh of the same size stays where it is";
    view.SetContentSize({500, 93});
    // The height is raised to the view's 300, but the 93 asked for is remembered and comes back
    // once the view is only 50 high.
    EXPECT_EQ(view.ContentSize(), (Size{500, 300}));
    view.SetSize({300, 50});
    EXPECT_EQ(view.ContentSize(), (Size{500, 93}));
    // The top is in sight again: 50 - 93 = -43, and further down 50 - 450 = -400.
    EXPECT_EQ(view.Offset(), (Vec2{0, -43}));
    view.Content().SetSize({10, 450});
    EXPECT_EQ(view.ContentSize(), (Size{300, 450}));
    EXPECT_EQ(view.Offset(), (Vec2{0, -400}));
}

TEST_F(ScrollViewTest, ChildrenLieInTheContentAndAreClipped) {
    const Node& red = view.Put<ColorLayer>(At(0, 0).Tag(7), Color{255, 0, 0}, Size{300, 2000});
    EXPECT_EQ(red.Parent(), &view.Content());
    EXPECT_EQ(view.Child(7), &red);
    const Image picture = host.Picture();
    EXPECT_EQ(ColorAt(picture, {200, 105}), (Color{255, 0, 0}));
    // The layer reaches 1700 below the view, so nothing but the clip keeps this point free.
    EXPECT_NE(ColorAt(picture, {200, 95}), (Color{255, 0, 0}));
    view.RemoveChildren();
    EXPECT_EQ(view.Content().ChildCount(), 0u);
}

TEST_F(ScrollViewTest, ContentFollowsTheFingerAlongItsDirection) {
    const struct {
        ScrollDirection direction;
        Vec2 moved;
    } cases[] = {{ScrollDirection::kNone, {0, 0}},
                 {ScrollDirection::kVertical, {0, 68}},
                 {ScrollDirection::kHorizontal, {-48, 0}},
                 {ScrollDirection::kBoth, {-52.8f, 70.4f}}};
    view.SetContentSize({2000, 2000});
    for (const auto& [direction, moved] : cases) {
        view.SetDirection(direction);
        // Far from both ends, so that no limit cuts the movement short.
        view.ScrollTo({-500, -500});
        Slide({250, 200}, {190, 280});
        host.Wait(1);
        EXPECT_NEAR((view.Offset() - Vec2{-500, -500} - moved).Length(), 0, 0.01f) << static_cast<int>(direction);
    }
}

TEST_F(ScrollViewTest, ScaledContentStaysUnderTheFinger) {
    scene->Put<Node>(At(0, 0).Scale(2, 0.5f)).Add(Ref<Node>(&view));
    view.SetScale(1.5f);
    host.Press({300, 80});
    host.Move({300, 100});
    // Taken once the drag has begun, so the slop is already spent and this point must stay under
    // the finger. The vertical scales make 0.5 * 1.5 = 0.75, so the next 150 on the screen are 200
    // in the content.
    const Vec2 held = view.Content().ToLocal({300, 100});
    host.Move({300, 250});
    EXPECT_NEAR(view.Content().ToWorld(held).y, 250, 0.01f);
}

TEST_F(ScrollViewTest, AFlingGlidesToRestOrToTheEnd) {
    host.Drag({200, 150}, {200, 310});  // 800 a second
    host.Wait(3);
    const float rest = Scrolled();
    // The glide adds roughly 0.4 seconds of the finger's speed, 320, to the 160 of the drag; the
    // tolerance has room for the slop.
    EXPECT_NEAR(rest, 160 + 800 * 0.4f, 60);
    host.Wait(1);
    EXPECT_EQ(Scrolled(), rest);

    // Checks each reported step, as an overshoot that is put right later would not show in the
    // final offset.
    view.OnScroll([&](ScrollEvent) { EXPECT_GE(Scrolled(), 0); });
    host.Drag({200, 390}, {200, 110}, 4);
    host.Wait(1);
    EXPECT_EQ(Scrolled(), 0);
}

TEST_F(ScrollViewTest, BouncingContentGivesWayAndSpringsBack) {
    view.SetBounces(true);
    host.Press({200, 390});
    host.Move({200, 190});
    // The finger pulls 200 past the top and the content yields only part of it. The pull depends
    // on where the finger is, not on the steps taken, so it is back at 0 when only the slop
    // remains.
    EXPECT_LT(Scrolled(), -50);
    EXPECT_GT(Scrolled(), -120);
    host.Move({200, 390 - kSlop});
    EXPECT_NEAR(Scrolled(), 0, 0.01f) << "the way back is the way there";
    host.Move({200, 190});
    host.Lift({200, 190});
    host.Wait(1);
    EXPECT_EQ(Scrolled(), 0);

    float furthest = 0;
    view.ScrollTo({0, -300});
    view.OnScroll([&](ScrollEvent) { furthest = std::max(furthest, view.Offset().y); });
    // From -300 the drag itself ends at about -112, so it is the glide that carries the content
    // past the bottom at 0.
    host.Drag({200, 110}, {200, 310}, 4);
    host.Wait(1.5f);
    EXPECT_GT(furthest, 20);
    EXPECT_EQ(view.Offset().y, 0);
}

TEST_F(ScrollViewTest, ItsHandlerHearsTapsAndDrags) {
    Record(view, heard);
    host.Tap({200, 200});
    Slide({200, 150}, {200, 350});
    Slide({200, 350}, {200, 50});
    // The last slide is lifted at y 50, below the view's edge at 100, and so closes with
    // kCancelled instead of kEnded.
    EXPECT_EQ(heard, (Phases{kBegan, kEnded, kBegan, kMoved, kEnded, kBegan, kMoved, kCancelled}));
}

TEST_F(ScrollViewTest, ADragTakesTheTouchFromAChildAndAWobbleDoesNot) {
    Record(PutRow(), heard);
    // The way is about 9.4 long, within the slop, so the row keeps the touch to its end.
    Slide({200, 200}, {205, 208});
    EXPECT_EQ(Scrolled(), 0);
    Slide({200, 200}, {200, 300});
    EXPECT_NEAR(Scrolled(), 100 - kSlop, 0.01f);
    view.SetTouchable(false);
    Slide({200, 200}, {200, 300});
    EXPECT_NEAR(Scrolled(), 100 - kSlop, 0.01f);
    // In the second slide the first step of 25 already exceeds the slop, so the row is cancelled
    // without hearing a move. In the third the view is not touchable and the row keeps the touch.
    EXPECT_EQ(heard, (Phases{kBegan, kMoved, kEnded, kBegan, kCancelled, kBegan, kMoved, kEnded}));
}

// The view is at its top.
TEST_F(ScrollViewTest, WhereNothingFollowsALongWayIsNoTapEither) {
    int taps = 0;
    PutRow().OnTap([&] { ++taps; });
    // Content at its top cannot follow a finger going down. A way of 80 still counts as a tap and
    // the 120 below does not, so the limit for taps is wider than the slop.
    Slide({200, 350}, {200, 270});
    EXPECT_EQ(taps, 1);
    Slide({200, 350}, {200, 230});
    EXPECT_EQ(taps, 1);
    EXPECT_EQ(Scrolled(), 0);
}

// The view is at its top left.
TEST_F(ScrollViewTest, AtItsEndItFollowsAFingerThatTurnsBack) {
    int taps = 0;
    view.SetDirection(ScrollDirection::kBoth);
    view.SetContentSize({2000, 2000});
    view.SetScale(0.5f);
    const Vec2 start{180, 200}, topLeft = view.Offset();
    for (const bool onRow : {false, true}) {
        if (onRow) PutRow().OnTap([&] { ++taps; });
        // Down and to the right are the two ways in which content at its top left cannot follow.
        for (const Vec2 way : {Vec2{0, -1}, Vec2{1, 0}}) {
            host.Press(start);
            host.Move(start + way * 90);  // may still be a tap
            // This is 95 back, yet close to the start again. No drag has begun, so the content
            // must not follow.
            host.Move(start - way * 5);
            EXPECT_EQ(view.Offset(), topLeft);
            host.Move(start + way * 140);
            EXPECT_EQ(view.Offset(), topLeft);
            host.Move(start + way * 60);
            // The way of 140 ended the chance of a tap, and from there the finger turns back by
            // 80. At scale 0.5 that is 160 in the content, with no slop taken off.
            EXPECT_NEAR((view.Offset() - topLeft + way * 160).Length(), 0, 0.01f);
            host.Lift(start + way * 60);
            view.ScrollTo(topLeft);
        }
    }
    EXPECT_EQ(taps, 0);
    Slide(start, start + Vec2{0, -70});
    EXPECT_EQ(taps, 1);
}

TEST_F(ScrollViewTest, AViewAtItsEndLeavesTheDragToTheOneAroundIt) {
    view.ScrollTo({0, -800});
    // It fills exactly the part of the outer content that is in sight and starts at its own top,
    // so it cannot follow a finger going down.
    auto& inner = view.Put<ScrollView>(At(0, 800), Size{300, 300});
    inner.SetContentSize({300, 900});
    host.Press({200, 380});
    host.Move({200, 230});  // at once too far for a tap
    EXPECT_NEAR(view.Offset().y, -800 - 150 + kSlop, 0.01f);
    // The inner view could follow this way, but the outer one has the drag and keeps it.
    host.Move({200, 300});
    EXPECT_NEAR(view.Offset().y, -800 - 80 + kSlop, 0.01f);
    EXPECT_EQ(inner.Offset(), inner.SmallestOffset());
}

TEST_F(ScrollViewTest, ADragGoesOnWhenItsWidgetIsRemoved) {
    int taps = 0;
    view.OnTap([&] { ++taps; });
    // The row is removed once before the drag has begun and once in the middle of it; the view
    // scrolls the same 88 either way.
    for (const float before : {0.0f, 50.0f}) {
        view.JumpToTop();
        PutRow().OnTap([&] { ++taps; });
        host.Press({200, 150});
        host.Move({200, 150 + before});
        view.RemoveChildren();
        host.Move({200, 250});
        EXPECT_NEAR(Scrolled(), 100 - kSlop, 0.01f);
        host.Wait(0.3f);
        host.Lift({200, 250});
        EXPECT_FALSE(view.IsDragging());
    }
    PutRow().OnTap([&] { ++taps; });
    host.Press({200, 150});
    // A touch that began on the removed row must not turn into a tap on the view beneath it.
    view.RemoveChildren();
    host.Lift({200, 150});
    EXPECT_EQ(taps, 0);
    host.Tap({200, 150});
    EXPECT_EQ(taps, 1);
}

TEST_F(ScrollViewTest, AFingerThatStopsAFlingIsNoTap) {
    int taps = 0;
    view.OnTap([&] { ++taps; });
    for (const bool onRow : {false, true}) {
        if (onRow) PutRow().OnTap([&] { ++taps; });
        host.Drag({200, 150}, {200, 350});
        // The round before leaves a count of 1.
        taps = 0;
        host.Tap({200, 200});
        // The tap landed while the content was gliding. It is used up by stopping it, and only the
        // next tap counts.
        const float stopped = Scrolled();
        host.Wait(1);
        EXPECT_EQ(Scrolled(), stopped);
        EXPECT_EQ(taps, 0);
        host.Tap({200, 200});
        EXPECT_EQ(taps, 1);
    }
}

TEST_F(ScrollViewTest, ASecondFingerDoesNotDisturbTheFirst) {
    // Covers x 100 to 200 on the screen, so the second finger lands on the panel and the first on
    // the view itself.
    view.Put<Panel>(At(0, 0), Size{100, 2000}).SetTouchable(true);
    host.Press({300, 150}, 0);
    host.Press({150, 350}, 1);
    host.Move({150, 120}, 1);
    host.Lift({150, 120}, 1);
    host.Move({300, 250}, 0);
    EXPECT_NEAR(Scrolled(), 100 - kSlop, 0.01f);
}

TEST_F(ScrollViewTest, OfNestedViewsOnlyTheOneAlongTheDragMoves) {
    auto& strip = view.Put<ScrollView>(At(0, 1000), Size{300, 1000}, ScrollDirection::kHorizontal);
    strip.SetContentSize({900, 1000});
    for (const bool onButton : {false, true}) {
        if (onButton) strip.Put<Panel>(At(0, 0), Size{900, 1000}).SetTouchable(true);
        view.JumpToTop();
        strip.ScrollToPercent(0);
        // The longer axis decides: 200 across against 100 up moves the strip alone. The next slide
        // goes 100 across and 200 up, so the strip keeps its -188 while the outer view moves.
        Slide({350, 150}, {150, 250});
        EXPECT_EQ(Scrolled(), 0);
        Slide({350, 150}, {250, 350});
        EXPECT_NEAR(Scrolled(), 200 - kSlop, 0.01f);
        EXPECT_NEAR(strip.Offset().x, kSlop - 200, 0.01f);
    }
}

TEST_F(ScrollViewTest, TimedMovesAreEvenAndReportEachStep) {
    std::vector<ScrollEvent> events;
    view.OnScroll([&](ScrollEvent event) { events.push_back(event); });
    view.ScrollToPercent(100, 0.1f);
    host.Tap({200, 200});
    // Half of the 1700 after half of the time, which the tap has used up. Unlike a glide, a timed
    // move is not stopped by a finger.
    EXPECT_NEAR(Scrolled(), 850, 0.1f);
    host.Wait(1);
    view.ScrollToPercent(NAN);
    view.JumpToTop();
    using E = ScrollEvent;
    // The timed move reports three steps on its way and its arrival. A percentage that is no
    // number leads to the top, and jumping there again is reported although nothing moves.
    EXPECT_EQ(events, (std::vector{E::kOther, E::kOther, E::kOther, E::kAtBottom, E::kAtTop, E::kAtTop}));

    view.SetDirection(ScrollDirection::kBoth);
    view.SetContentSize({700, 1300});
    view.ScrollToPercent(25);
    // Percentages run from the left and from the top: a quarter of 400 is -100 across, and a
    // quarter of 1000 leads from -1000 to -750.
    EXPECT_EQ(view.Offset(), (Vec2{-100, -750}));
    view.ScrollTo({50, -5000});
    EXPECT_EQ(view.Offset(), (Vec2{0, -1000}));
}

TEST_F(ScrollViewTest, ItLetsItsOwnerMoveTheContent) {
    view.SetBounces(true);
    host.Drag({200, 150}, {200, 350});
    // Started while the content still glides, and aimed past the end at 0. The view must give up
    // its glide and not spring back.
    view.Content().Run(act::MoveTo(0.1f, {0, 25}));
    host.Wait(2);
    EXPECT_EQ(view.Offset(), (Vec2{0, 25}));
}

TEST_F(ScrollViewTest, AnUntouchableViewIsFedByItsOwner) {
    view.SetTouchable(false);
    TouchListener& listener = scene->SwallowTouches();
    listener.began = [&](Touch& touch) { return view.Feed(kBegan, touch); };
    listener.moved = [&](Touch& touch) { view.Feed(kMoved, touch); };
    listener.ended = [&](Touch& touch) { view.Feed(kEnded, touch); };
    // Begins below the view, so Feed refuses it and the touch is not followed; only the second
    // slide scrolls.
    Slide({200, 50}, {200, 250});
    Slide({200, 150}, {200, 250});
    EXPECT_NEAR(Scrolled(), 100 - kSlop, 0.01f);
    EXPECT_FALSE(view.IsDragging());
}

TEST_F(ScrollViewTest, APlainListenerKeepsTheDragOnlyWhenItSwallows) {
    TouchListener& icon = PutRow().SwallowTouches();
    Slide({200, 150}, {200, 250});
    EXPECT_EQ(Scrolled(), 0);
    // The listener still claims the touch, but the view may now take part in it.
    icon.swallows = false;
    Slide({200, 150}, {200, 250});
    EXPECT_GT(Scrolled(), 0);
}

TEST_F(ScrollViewTest, AnyHandlerMayRemoveTheViewInMidDrag) {
    // The three moments are a scroll report, a move heard by the view itself, and the cancelling
    // of a child as the view takes over. The view may lose its last owner while its own methods
    // are still running.
    const std::function<void(ScrollView&)> removers[] = {
        [](ScrollView& doomed) { doomed.OnScroll([&doomed](ScrollEvent) { doomed.Remove(); }); },
        [](ScrollView& doomed) {
            doomed.OnTouch([&doomed](Widget&, TouchPhase phase, const Touch&) {
                if (phase == kMoved) doomed.Remove();
            });
        },
        [](ScrollView& doomed) {
            doomed.Put<Panel>(At(0, 0), doomed.ContentSize()).OnTouch([&doomed](Widget&, TouchPhase phase, auto&) {
                if (phase == kCancelled) doomed.Remove();
            });
        }};
    for (const auto& arm : removers) {
        auto& doomed = scene->Put<ScrollView>(At(500, 100).Tag(1), Size{300, 300});
        doomed.SetContentSize({300, 900});
        arm(doomed);
        host.Drag({600, 150}, {600, 350});
        EXPECT_EQ(scene->Child(1), nullptr);
    }
}

// Scrolls only when the finger has moved far enough.
class LateScrollView : public ScrollView {
public:
    using ScrollView::ScrollView;

    // Passes over ScrollView's own handling of a new touch, which leaves the start of a drag to
    // the test in onTouchMoved.
    bool onTouchBegan(Touch& touch) override { return Widget::onTouchBegan(touch); }
    void onTouchMoved(Touch& touch) override {
        // Comes before the base method, so that this same move is already handled as part of the
        // drag.
        if (!IsDragging() && std::max(std::abs(touch.Way().x), std::abs(touch.Way().y)) >= 100) StartDrag(touch);
        ScrollView::onTouchMoved(touch);
    }
};

TEST_F(ScrollViewTest, AKindCanDecideWhenADragStarts) {
    auto& late = scene->Put<LateScrollView>(At(500, 100), Size{300, 300});
    late.SetContentSize({300, 900});
    Record(late, heard);
    host.Press({600, 110});
    // From 110 the finger has gone 99, then 105, which starts the drag without moving the content,
    // then 30 more, which it follows in full as no slop is taken off.
    for (const auto& [y, offset] : {std::pair{209.0f, -600.0f}, {215, -600}, {245, -570}}) {
        host.Move({600, y});
        EXPECT_NEAR(late.Offset().y, offset, 0.01f);
    }
    host.Lift({600, 245});
    EXPECT_EQ(heard, (Phases{kBegan, kMoved, kEnded}));
}

TEST_F(ScrollViewTest, AListLinesUpItsCellsAndIsCloned) {
    auto& list = scene->Put<ListView>(At(0, 0), Size{250, 100}, ScrollDirection::kHorizontal);
    list.SetMargin(10);
    list.SetBounces(true);
    for (const int tag : {0, 1, 2}) {
        Panel* cell = list.Append(create<Panel>(Size{200, 160}));
        cell->SetTag(tag);
    }
    // The cell shrinks to 100 by 80 after it was appended, so the list has to line up its cells
    // afresh.
    list.Child(1)->Place(At(0, 0).Anchor(kMiddle).Scale(0.5f));

    const Ref<ListView> copy = list.Clone<ListView>();
    ASSERT_TRUE(copy);
    scene->Add(copy);
    EXPECT_TRUE(copy->Bounces());
    // 200 + 100 + 200 and two margins between the cells make 520. The height stays that of the
    // list although two cells are taller.
    EXPECT_EQ(copy->ContentSize(), (Size{520, 100}));
    // Cells are lined up by their scaled boxes, whatever their anchor: it begins at 200 + 10 and
    // its top is at the list's top, 20 + 80.
    EXPECT_EQ(copy->Child(1)->Box(), (Rect{210, 20, 100, 80}));

    list.SetDirection(ScrollDirection::kVertical);
    list.Clear();
    const Node* first = list.Append(create<Node>(Size{50, 80}));
    const Node* second = list.Append(create<Node>(Size{50, 80}));
    EXPECT_EQ(first->ToWorld({0, 80}), (Vec2{0, 100}));
    // The first cell hangs from the top at 100, so the second has its top at 100 - 80 - 10.
    EXPECT_EQ(second->ToWorld({0, 80}), (Vec2{0, 10}));
}

}  // namespace
