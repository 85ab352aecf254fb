/*
 * Sends touches through the host to named listeners and compares the diary of what each heard, in
 * order. Follow makes a listener write its name and the phase, and a handler assigned afterwards
 * takes the place of that note, which is why some expected texts lack a phase. Take hands over the
 * notes gathered since the last call, so one test can check several strokes in turn.
 */
#include "engine/host/screen.h"
#include "tests/engine/engine_test.h"
#include "tests/engine/probe.h"

using namespace engine;

namespace {

constexpr Vec2 kSomewhere{100, 100};

// The diary comes first, so that it outlives the scene.
class TouchTest : protected Diary, public EngineTest {
protected:
    // On a node of its own, in front of the previous ones.
    TouchListener& Listener(const std::string& name) {
        return Follow(scene->Add(create<Node>())->ListenToTouches(), name);
    }
};

// Each listener declines the touch, so the next one is asked and the diary shows the whole order.
// Lower numbers come first, and at the equal -129 the later toast precedes the box. Then the tree
// follows: the notice, the window's button, the window, its backdrop at -1, and the city behind
// the window. Being invisible does not silence the window, but being outside the scene or disabled
// does silence a listener.
TEST_F(TouchTest, AsksFixedPrioritiesThenTheTreeFrontToBack) {
    const auto name = [this](TouchListener& listener, const char* text) {
        listener.began = [this, text](Touch&) {
            Note(text);
            return false;
        };
    };
    SetNotificationNode(create<Node>());
    name(NotificationNode()->ListenToTouches(), "notice");
    Node* window = scene->Add(create<Node>(), 1);
    window->SetVisible(false);
    name(window->ListenToTouches(), "window");
    name(window->Add(create<Node>())->ListenToTouches(), "button");
    name(window->Add(create<Node>(), -1)->ListenToTouches(), "backdrop");
    name(scene->Add(create<Node>())->ListenToTouches(), "city");
    name(window->ListenToTouches(-129), "box");
    name(*ListenToAllTouches(-130), "mask");
    name(scene->ListenToTouches(-129), "toast");
    const Ref<Node> unseen = create<Node>();
    name(unseen->ListenToTouches(-131), "unseen");
    Listener("off").enabled = false;

    host.Drag(kSomewhere, {0, 0});
    EXPECT_EQ(Take(), "mask toast box notice button window backdrop city");
}

TEST_F(TouchTest, SwallowingIsReadAfterEachHandler) {
    Listener("back");
    TouchListener& front = Listener("front");
    front.began = [&](Touch& touch) {
        // Decided inside the handler: at x 600 the touch stops here, at 400 it goes on to the one
        // behind.
        front.swallows = touch.point.x > 500;
        return true;
    };
    host.Tap({600, 0});
    EXPECT_EQ(Take(), "front:ended");
    host.Tap({400, 0});
    EXPECT_EQ(Take(), "back:began front:ended back:ended");

    host.Press({400, 0});
    // Swallowing from the middle of a touch keeps the move from the back listener, which learns of
    // its loss when the finger lifts.
    front.swallows = true;
    host.Move({410, 0});
    host.Lift({410, 0});
    EXPECT_EQ(Take(), "back:began front:moved front:ended back:cancelled");
}

TEST_F(TouchTest, AStoppedEventReachesNobodyBehindAndLeavesNothingPressed) {
    Listener("button");
    const Ref<TouchListener> guide = ListenToAllTouches(-131);
    // The button claimed the touch but gets neither the move nor the end, so it is owed a cancel.
    guide->moved = guide->ended = [](Touch& touch) { touch.stopped = true; };
    host.Drag(kSomewhere, {0, 0});
    EXPECT_EQ(Take(), "button:began button:cancelled");

    guide->began = [](Touch& touch) {
        touch.stopped = true;
        return false;
    };
    host.Tap(kSomewhere);
    EXPECT_EQ(Take(), "");
    guide->Remove();
    host.Tap(kSomewhere);
    EXPECT_EQ(Take(), "button:began button:ended");
}

TEST_F(TouchTest, EachFingerKnowsItsWayInDesignUnits) {
    SetDesignSize({480, 160});
    std::vector<Touch> moves;
    scene->ListenToTouches().moved = [&](Touch& touch) { moves.push_back(touch); };
    // This goes straight to the engine in raw units: (100, 40) becomes the start (50, 150) checked
    // below.
    host.GetEngine().TouchAt(TouchPhase::kBegan, 4, {100, 40});
    host.Press({1, 1}, 9);
    host.Move({60, 140}, 4);
    host.Move({2, 3}, 9);
    host.Move({65, 130}, 4);
    // Finger 5 was never pressed, so this adds no fourth move.
    host.Move({0, 0}, 5);

    ASSERT_EQ(moves.size(), 3u);
    // Way measures from the start, (2, 3) less (1, 1). Step measures from the previous point, (65,
    // 130) less (60, 140).
    EXPECT_EQ(moves[1].Way(), (Vec2{1, 2}));
    EXPECT_EQ(moves[2].start, (Vec2{50, 150}));
    EXPECT_EQ(moves[2].Step(), (Vec2{5, -10}));
}

TEST_F(TouchTest, AHandlerMayRemoveAndAddListeners) {
    TouchListener& back = Listener("back");
    TouchListener& front = Listener("front");
    // The captured string is too long to be stored inside the string object. Reading its last
    // letter after the removal shows that the handler outlives its listener until it returns. The
    // new listener hears nothing of the touch under way.
    front.moved = [&, last = std::string(40, 'x')](Touch&) {
        front.Remove();
        back.Remove();
        Listener("new");
        Note(last.substr(39));
    };
    host.Drag(kSomewhere, {0, 0});
    EXPECT_EQ(Take(), "front:began back:began x");
}

// Each interruption must bring the cancel itself, so that the later lift finds nothing left to
// tell. The node is added and touches are enabled anew in each round to undo the round before.
TEST_F(TouchTest, ATouchThatCannotEndIsCancelledOnce) {
    const Ref<Node> node = create<Node>();
    Follow(node->ListenToTouches(), "a");
    const std::function<void()> interruptions[] = {
        [&] { node->Remove(); },
        [&] { EnableTouches(false); },
        [&] { host.GetEngine().TouchAt(TouchPhase::kCancelled, 0, {}); },
        [&] {
            host.GetEngine().Pause();
            host.GetEngine().Resume();
        },
    };
    for (const auto& interrupt : interruptions) {
        scene->Add(node);
        EnableTouches(true);
        host.Press(kSomewhere);
        interrupt();
        host.Lift(kSomewhere);
        EXPECT_EQ(Take(), "a:began a:cancelled");
    }

    // A second press of the same finger without a lift cancels the first touch before the new one
    // begins.
    host.Press(kSomewhere);
    host.Tap(kSomewhere);
    EXPECT_EQ(Take(), "a:began a:cancelled a:began a:ended");
}

TEST_F(TouchTest, AHandlerMaySwitchAllTouchesOff) {
    Listener("back");
    // The back listener still waits for its end at this moment and gets a cancel instead. The
    // second tap is not heard at all.
    Listener("front").ended = [](Touch&) { EnableTouches(false); };
    host.Tap(kSomewhere);
    host.Tap(kSomewhere);
    EXPECT_EQ(Take(), "front:began back:began back:cancelled");
}

TEST_F(TouchTest, ANodeThatLeavesAsItClaimsIsCancelledAndStillSwallows) {
    Listener("back");
    Node* box = scene->Add(create<Node>());
    Follow(box->SwallowTouches(), "box").began = [box](Touch&) {
        box->Remove();
        return true;
    };
    host.Tap(kSomewhere);
    EXPECT_EQ(Take(), "box:cancelled");
}

// The fixture's reference keeps the old scene alive while another one runs. Its listener gets the
// cancel it is owed once the scene is shown again.
TEST_F(TouchTest, AnOutgoingSceneHearsOfItsTouchOnlyIfItReturns) {
    Listener("a");
    host.Press(kSomewhere);
    ShowScene(create<Scene>());
    host.Lift(kSomewhere);
    EXPECT_EQ(Take(), "a:began");
    ShowScene(scene);
    host.Frames();
    EXPECT_EQ(Take(), "a:cancelled");
}

}  // namespace
