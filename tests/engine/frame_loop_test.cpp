/*
 * Fixes the order of work within a frame and what scenes, keys, touches, signals and the end of
 * the engine may set off. Probes, targets and the app write short notes into one diary, and a test
 * compares the notes taken since it last emptied the diary. The diary must outlive whatever writes
 * to it, as the writers hold references.
 */
#include <thread>

#include "engine/host/screen.h"
#include "engine/services/main_thread.h"
#include "engine/services/signals.h"
#include "engine/tree/clock.h"
#include "tests/engine/engine_test.h"
#include "tests/engine/probe.h"

using namespace engine;

namespace {

// Notes its own end and the changes between background and foreground. Launching must succeed for
// the engine to keep it, so onLaunched returns true.
class NotingApp : public App {
public:
    explicit NotingApp(Diary& diary) : m_diary(diary) {}
    ~NotingApp() override { m_diary.Note("-app"); }

    bool onLaunched() override { return true; }
    void onBackground() override { m_diary.Note("background"); }
    void onForeground() override { m_diary.Note("foreground"); }

private:
    Diary& m_diary;
};

// Gives the focus up on Back, as an edit box does.
class NotingTarget : public TypingTarget {
public:
    explicit NotingTarget(Diary& diary) : m_diary(diary) {}
    // Gives the focus up before the object goes, so that no keys are sent to a target that has
    // died.
    ~NotingTarget() override { EndTyping(*this); }

    void OnTyped(std::string_view text) override { m_diary.Note(std::string(text)); }
    void OnKey(Key key, bool) override {
        if (key == Key::kBack) EndTyping(*this);
    }
    void OnFocusLost() override { m_diary.Note("lost"); }

private:
    Diary& m_diary;
};

// The diary comes first, so that it outlives the scene.
class FrameLoopTest : protected Diary, public EngineTest {
protected:
    // The fixture is itself the diary; this name lets tests pass it on, while their lambdas call
    // Note directly.
    Diary& diary = *this;
};

TEST_F(FrameLoopTest, AFrameRunsQueueSwapInputTimersAndActions) {
    const Ref<Probe> next = create<Probe>(diary, "scene");
    next->After(0, [this] { Note("action"); });
    next->updated = [this](float) { Note("update"); };
    next->StartUpdates();
    Follow(next->ListenToTouches(), "touch");
    // Posts from another thread and joins it, so both tasks are waiting before the frame begins.
    // The scene is swapped before input is handled, so it gets the touch in that same frame.
    std::thread([&] {
        PostToMainThread([&] { ShowScene(next); });
        PostToMainThread([this] {
            Note("queue");
            // Work posted while the queue runs waits for the next frame, so a task that posts
            // itself again cannot hold up a frame.
            PostToMainThread([this] { Note("later"); });
        });
    }).join();

    host.Press({1, 1});
    EXPECT_EQ(Take(), "queue +scene touch:began update action");
    host.Frames();
    EXPECT_EQ(Take(), "later update");
}

TEST_F(FrameLoopTest, AnOutgoingSceneGetsNothingButOnExit) {
    Probe* window = scene->Add(create<Probe>(diary, "old"));
    window->died = [this] { Note("died"); };
    window->updated = [this](float) { Note("update"); };
    window->StartUpdates();
    window->After(0, [this] { Note("action"); });
    window->ListenToKeys([this](Key, bool) { Note("key"); });
    Follow(window->ListenToTouches(), "touch");
    const Ref<Probe> next = create<Probe>(diary, "new");
    // The handler sits on a child and asks for two scenes; the last one wins, and "skipped" is not
    // entered. From then on its parent gets no key, touch, update or action, and a node added late
    // does not enter.
    window->Add(create<Node>())->ListenToKeys([&](Key, bool) {
        ShowScene(create<Probe>(diary, "skipped"));
        ShowScene(next);
        window->Add(create<Probe>(diary, "late"));
    });
    // Drops the test's own hold, so that the old scene can die at the swap.
    scene = nullptr;
    Take();

    host.GetEngine().PressKey(Key::kBack, false);
    // The key and the touch are handled in this frame, after its point for swapping. The change of
    // scenes therefore comes with the next frame, although RunningScene already gives the new one.
    host.Press({1, 1});
    EXPECT_EQ(RunningScene(), next.Get());
    EXPECT_EQ(Take(), "");
    host.Frames();
    EXPECT_EQ(Take(), "-old died +new");
}

// The logo asks for the next scene while entering. Its child leaves no note, since it is neither
// entered nor left, and the second frame makes the second swap.
TEST_F(FrameLoopTest, ASceneMayGiveWayAsItEnters) {
    const Ref<Probe> logo = create<Probe>(diary, "logo");
    logo->Add(create<Probe>(diary, "picture"));
    logo->entered = [this] { ShowScene(create<Probe>(diary, "login")); };
    ShowScene(logo);
    host.Frames(2);
    EXPECT_EQ(Take(), "-logo +login");
}

TEST_F(FrameLoopTest, TheNotificationNodeRunsOnAboveEveryScene) {
    SetNotificationNode(create<Probe>(diary, "notice"));
    NotificationNode()->Add(create<ColorLayer>(kWhite))->After(0.1f, [this] { Note("action"); });
    ShowScene(create<Scene>());
    // Even a very high z within the scene stays below the notification node.
    RunningScene()->Add(create<ColorLayer>(kBlack), 10101010);
    host.Wait(0.1f);
    EXPECT_EQ(ColorAt(host.Picture(), {5, 5}), kWhite);
    SetNotificationNode(nullptr);
    EXPECT_EQ(Take(), "+notice action -notice");
}

TEST_F(FrameLoopTest, KeysGoToTheTypingTargetAloneWhileThereIsOne) {
    scene->ListenToKeys([this](Key, bool pressed) { Note(pressed ? "down" : "up"); });
    NotingTarget first(diary), second(diary);
    FocusTyping(first, {});
    FocusTyping(second, {true, false});
    // Has no effect, because the second target has taken the focus by now and the first was told
    // "lost".
    EndTyping(first);
    ASSERT_TRUE(host.ShownKeyboard() && host.ShownKeyboard()->numeric);
    host.Type("12");
    // Both halves of the stroke belong to the target, although it gives up the focus on the way.
    // The scene hears of neither.
    host.Strike(Key::kBack);
    EXPECT_EQ(Take(), "lost 12");
    EXPECT_FALSE(host.ShownKeyboard());

    host.Type("3");
    host.Strike(Key::kBack);
    EXPECT_EQ(Take(), "down up");
}

TEST_F(FrameLoopTest, NothingRunsInTheBackground) {
    ASSERT_TRUE(host.GetEngine().Launch(std::make_unique<NotingApp>(diary)));
    scene->After(0, [this] { Note("action"); });
    Follow(scene->ListenToTouches(), "touch");
    host.GetEngine().Pause();
    // A second pause in a row is not told again. The tap that follows is dropped and not saved up
    // for later, while the waiting action does run after the return.
    host.GetEngine().Pause();
    host.Tap({1, 1});
    host.GetEngine().Resume();
    host.Frames();
    EXPECT_EQ(Take(), "background foreground action");
}

// Lower numbers are called first. The early one ends a subscription that is still to come in the
// same round, and that one must then stay silent.
TEST_F(FrameLoopTest, ANewSurfaceIsSignalledByPriority) {
    Subscription ended(
        kComeToForeground, [this] { Note("ended"); }, 1);
    const Subscription other("other", [this] { Note("other"); });
    const Subscription late(kComeToForeground, [this] { Note("late"); });
    const auto endOne = [&] {
        Note("early");
        ended = {};
    };
    const Subscription early(kComeToForeground, endOne, -1);
    host.LoseSurface();
    EXPECT_EQ(Take(), "early late");
}

TEST(EngineEndTest, LeavesNothingToTheNextEngine) {
    Diary diary;
    const TemporaryFolder folder;
    {
        Headless first(TOLVARNE_ASSETS, folder.Path("first"), {960, 640});
        first.GetEngine().Launch(std::make_unique<NotingApp>(diary));
        const Ref<Probe> scene = create<Probe>(diary, "scene");
        scene->left = [&] {
            // Asks for a scene and posts work while the engine is shutting down. Neither may take
            // effect, nor reach the next engine.
            diary.Note("-scene");
            ShowScene(create<Probe>(diary, "never"));
            PostToMainThread([&] { diary.Note("queue"); });
        };
        ShowScene(scene);
        SetNotificationNode(create<Probe>(diary, "notice"));
        diary.Follow(*ListenToAllTouches(-130), "mask");
        // The finger stays down, so the engine ends in the middle of a touch.
        first.Press({1, 1});
        diary.Take();
        SetTimeScale(2);
        SetDesignSize({1024, 768});
        Quit();
        EXPECT_TRUE(first.GetEngine().HasQuit());
    }
    EXPECT_EQ(diary.Take(), "-app -scene -notice");

    // A second engine in the same process must begin with its own frame count, time scale and
    // size. The tap takes two frames, one to press and one to release.
    Headless second(TOLVARNE_ASSETS, folder.Path("second"), {800, 480});
    second.Tap({1, 1});
    EXPECT_EQ(diary.Take(), "");
    EXPECT_EQ(FrameCount(), 2u);
    EXPECT_EQ(TimeScale(), 1);
    EXPECT_EQ(ScreenSize(), (Size{800, 480}));
    EXPECT_FALSE(RunningScene() || NotificationNode());
    ShowSystemMessage("no connection", "Error");
    EXPECT_EQ(second.Messages(), std::vector<std::string>{"no connection"});
}

}  // namespace
