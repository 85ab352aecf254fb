/*
 * Checks what a widget and its two ancestors hear of a touch when it is moved, given up, disabled,
 * removed or carried off with its scene. Each of the three writes one letter per phase into its
 * own string, and the tests compare the strings. Optional hooks run right after the letter is
 * written, so a test can interfere at an exact phase. Build makes the whole tree anew, which lets
 * one test run through a table of cases.
 */
#include "engine/widgets/widget.h"

#include "engine/widgets/panel.h"
#include "tests/engine/engine_test.h"

using namespace engine;

namespace {

char LetterOf(TouchPhase phase) {
    // The letters stand in the order of the phases: began, moved, ended, cancelled.
    return "bmec"[static_cast<int>(phase)];
}

// Notes what it hears from below, and then does what the test wants.
class Ancestor : public Panel {
public:
    explicit Ancestor(std::string& heard) : Panel({400, 400}), m_heard(heard) {}
    std::function<void(Widget&, TouchPhase)> then;

protected:
    void onTouchBelow(Widget& touched, TouchPhase phase, Touch&) override {
        m_heard += LetterOf(phase);
        // Last on purpose: the hook may remove the tree that holds this ancestor, and nothing of
        // the object is used after it.
        if (then) then(touched, phase);
    }

private:
    std::string& m_heard;
};

// A widget from (100, 100) to (200, 200), in a plain node, in two ancestors. Only the tree holds them.
class WidgetTest : public EngineTest {
protected:
    static constexpr Vec2 kInside{150, 150}, kAlsoInside{190, 150}, kOutside{250, 150};

    WidgetTest() { Build(); }

    // The notes are cleared after the old tree has gone, so that nothing it says on its way out
    // counts. The three pointers must be set again because they pointed into that tree.
    void Build() {
        scene->RemoveChildren();
        heard = heardNear = heardFar = "";
        then = nullptr;
        far = &scene->Put<Ancestor>(At(0, 0), heardFar);
        near = &far->Put<Ancestor>(At(0, 0), heardNear);
        widget = &near->Put<Node>(At(0, 0)).Put<Panel>(At(100, 100), Size{100, 100});
        widget->OnTouch([this](Widget&, TouchPhase phase, const Touch&) {
            heard += LetterOf(phase);
            if (then) then(phase);
        });
    }
    // Both points lie inside the widget, so an undisturbed stroke reads "bme" for whoever hears
    // it.
    void Stroke() {
        host.Press(kInside);
        host.Move(kAlsoInside);
        host.Lift(kAlsoInside);
    }

    std::string heard, heardNear, heardFar;
    std::function<void(TouchPhase)> then;
    Ancestor* far = nullptr;
    Ancestor* near = nullptr;
    Widget* widget = nullptr;
};

// The added listener takes the tap before the widget's own handling. Removing the listeners must
// leave that handling in place.
TEST_F(WidgetTest, KeepsItsOwnTouchWhenItsListenersAreRemoved) {
    widget->SwallowTouches();
    host.Tap(kInside);
    EXPECT_EQ(heard, "");
    widget->RemoveTouchListeners();
    host.Tap(kInside);
    EXPECT_EQ(heard, "be");
}

TEST_F(WidgetTest, HighlightFollowsTheFingerAndOnlyAReleaseInsideEnds) {
    host.Press(kInside);
    EXPECT_TRUE(widget->IsHighlighted());
    host.Move(kOutside);
    EXPECT_FALSE(widget->IsHighlighted());
    host.Move(kInside);
    EXPECT_TRUE(widget->IsHighlighted());
    host.Lift(kInside);
    EXPECT_FALSE(widget->IsHighlighted());
    host.Drag(kInside, kOutside, 1);
    EXPECT_EQ(heard, "bmmebmc");
    // A release outside is a cancel for the widget, but the ancestors are told that the touch
    // ended.
    EXPECT_EQ(heardFar, "bmmebme");
}

// The handler makes the widget deaf at the begin, so the touch is cancelled at once. That first
// tap was already claimed and does not reach the node behind, while the second passes through.
TEST_F(WidgetTest, WhatMakesItDeafLetsATouchThroughAndCancelsOneUnderWay) {
    const std::function<void()> deafeners[] = {
        [this] { widget->SetEnabled(false); },           [this] { widget->SetTouchable(false); },
        [this] { widget->SetVisible(false); },           [this] { far->SetEnabled(false); },
        [this] { widget->Parent()->SetVisible(false); }, [this] { far->SetSize({120, 120}), far->SetClips(true); },
    };
    for (const auto& deafen : deafeners) {
        SCOPED_TRACE(&deafen - deafeners);
        Build();
        int behind = 0;
        scene->Put<Node>(At(0, 0).Z(-1)).ListenToTouches().ended = [&behind](Touch&) { ++behind; };
        // Runs at the cancel too, where it merely sets the same state again.
        then = [&deafen](TouchPhase) { deafen(); };
        host.Tap(kInside);
        EXPECT_EQ(behind, 0);
        EXPECT_FALSE(widget->IsHighlighted());
        host.Tap(kInside);
        EXPECT_EQ(behind, 1);
        EXPECT_EQ(heard, "bc");
    }
}

TEST_F(WidgetTest, ADimWidgetStillAnswersAndASecondFingerIsIgnored) {
    widget->SetBright(false);
    host.Press(kInside, 0);
    host.Press(kAlsoInside, 1);
    // The second finger's release must not end the first finger's press.
    host.Lift(kAlsoInside, 1);
    EXPECT_TRUE(widget->IsHighlighted());
    host.Lift(kInside, 0);
    EXPECT_EQ(heard, "be");
}

TEST_F(WidgetTest, AHandlerMayReplaceItself) {
    // The long string shows that the running handler stays alive after being replaced, since it is
    // read afterwards. OnTap also takes the place of the handler set in Build, which is why no "b"
    // or "e" appears.
    widget->OnTap([this, note = std::string(40, '1')] {
        widget->OnTap([this] { heard += '2'; });
        heard += note.back();
    });
    host.Tap(kInside);
    host.Tap(kInside);
    EXPECT_EQ(heard, "12");
}

// Ancestors hear each phase before the widget. Giving up at the begin therefore leaves the widget
// with no notes at all, and giving up at the move gives it a cancel in place of the move.
TEST_F(WidgetTest, AncestorsHearOnAfterTheTouchIsGivenUp) {
    for (const auto& [when, expected] : {std::pair{TouchPhase::kBegan, ""}, {TouchPhase::kMoved, "bc"}}) {
        Build();
        // The name is captured by a copy of its own, because C++17 does not let a lambda capture a
        // structured binding directly.
        near->then = [when = when](Widget& touched, TouchPhase phase) {
            if (phase == when) touched.GiveUpTouch();
        };
        Stroke();
        EXPECT_EQ(heard, expected);
        EXPECT_EQ(heardNear, "bme");
        EXPECT_EQ(heardFar, "bme");
        EXPECT_FALSE(widget->IsHighlighted());
    }
}

// A phase goes to the near ancestor, then the far one, then the widget. If the near one removes
// the tree at the begin, the others have heard nothing and are owed nothing. At the move, they get
// a cancel without the move.
TEST_F(WidgetTest, WhoeverRemovesTheTreeEachWhoHeardTheBeginHearsOneEnd) {
    const struct {
        bool byAncestor;
        TouchPhase when;
        const char* heard;  // by the widget, the near and the far ancestor
    } cases[] = {
        {false, TouchPhase::kBegan, "bc bc bc"},    {false, TouchPhase::kMoved, "bmc bmc bmc"},
        {false, TouchPhase::kEnded, "bme bme bme"}, {true, TouchPhase::kBegan, " bc "},
        {true, TouchPhase::kMoved, "bc bmc bc"},    {true, TouchPhase::kEnded, "bmc bme bmc"},
    };
    for (const auto& c : cases) {
        Build();
        const auto remove = [&](TouchPhase phase) {
            // The phase comes once in a stroke, so the pointer is not used again after the tree
            // has gone.
            if (phase == c.when) far->Remove();
        };
        if (c.byAncestor) {
            near->then = [&remove](Widget&, TouchPhase phase) { remove(phase); };
        } else {
            then = remove;
        }
        Stroke();
        EXPECT_EQ(heard + ' ' + heardNear + ' ' + heardFar, c.heard);
    }
}

TEST_F(WidgetTest, LeavingTheSceneWhilePressedLeavesNothingBehind) {
    host.Press(kInside);
    // The reference keeps the tree alive while it is out of the scene. The cancel comes with the
    // detaching, so the later lift adds nothing.
    const Ref<Node> away = far->Detach();
    EXPECT_FALSE(widget->IsHighlighted());
    scene->Add(away);
    host.Lift(kInside);
    EXPECT_EQ(heard, "bc");
    host.Tap(kInside);
    EXPECT_EQ(heard, "bcbe");
}

TEST_F(WidgetTest, OnAnOutgoingSceneItIsSilentAndHoldsNoAncestor) {
    host.Press(kInside);
    ShowScene(create<Scene>());
    host.Lift(kInside);
    EXPECT_EQ(heard, "b");
    EXPECT_FALSE(widget->IsHighlighted());
    // The pressed touch must have let go of the ancestors, leaving the old scene's hold as the
    // single reference.
    EXPECT_EQ(far->ReferenceCount(), 1);

    RunningScene()->Add(Ref<Node>(far));
    host.Frames();
    host.Tap(kInside);
    // The owed cancel arrives once the widget is in the running scene, ahead of the new tap.
    EXPECT_EQ(heard, "bcbe");
}

TEST_F(WidgetTest, ACloneHasTheLookAndTheWidgetsButNoHandler) {
    widget->SetName("card");
    widget->SetBright(false);
    widget->SetColor({1, 2, 3});
    // A plain node, left out of the copy. The widget below is copied together with its tag, order
    // and disabled state.
    widget->Put<Node>(At(0, 0));
    widget->Put<Widget>(At(5, 6).Tag(7).Z(3)).SetEnabled(false);

    Panel* copy = scene->Add(widget->Clone<Panel>());
    ASSERT_TRUE(copy);
    EXPECT_EQ(copy->Name(), "card");
    EXPECT_EQ(copy->Box(), widget->Box());
    EXPECT_EQ(copy->GetColor(), widget->GetColor());
    EXPECT_FALSE(copy->IsBright());
    ASSERT_EQ(copy->ChildCount(), 1u);
    EXPECT_EQ(copy->Child(7)->Z(), 3);
    EXPECT_FALSE(copy->Child<Widget>(7)->IsEnabled());

    // The copy lies in front at the same place and takes the press, and the original's handler
    // stays silent.
    host.Press(kInside);
    EXPECT_TRUE(copy->IsHighlighted());
    EXPECT_EQ(heard, "");
    // Asking for a type that the widget is not gives null.
    EXPECT_FALSE(widget->Clone<Ancestor>());
}

}  // namespace
