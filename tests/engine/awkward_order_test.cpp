// Orders of calls, and numbers, that are rare enough for the random test in mayhem_test.cpp to miss them.
#include <limits>

#include "engine/pictures/textures.h"
#include "engine/render/canvas.h"
#include "engine/scrolling/scroll_view.h"
#include "engine/services/main_thread.h"
#include "engine/tree/clock.h"
#include "engine/widgets/button.h"
#include "engine/widgets/edit_box.h"
#include "engine/widgets/menu_item.h"
#include "tests/engine/engine_test.h"
#include "tests/engine/probe.h"

using namespace engine;

namespace {

using AwkwardOrderTest = EngineTest;

// The drag starts on the panel. When the view takes the touch over to scroll, the panel's touch is
// cancelled and its handler replaces the scene, all before the view has told anyone of the
// scrolling.
TEST_F(AwkwardOrderTest, AViewDoesNotScrollOnceItsRowHasReplacedTheScene) {
    auto& view = scene->Put<ScrollView>(At(0, 0), Size{200, 200});
    view.SetContentSize({200, 400});
    view.OnScroll([](ScrollEvent) { ADD_FAILURE(); });
    view.Put<Panel>(At(0, 0), Size{200, 400}).OnTouch([](Widget&, TouchPhase phase, const Touch&) {
        if (phase == TouchPhase::kCancelled) ShowScene(create<Scene>());
    });
    host.Drag({100, 50}, {100, 150}, 2);
    // Proves that the cancelling took place; without it the test could pass with nothing having
    // happened.
    EXPECT_NE(scene, RunningScene());
}

TEST_F(AwkwardOrderTest, AnEditBoxOnAnOutgoingSceneEndsWithoutAWord) {
    auto& box = scene->Put<EditBox>(At(100, 100), Size{100, 40});
    box.editBoxEditingDidEnd = [] { ADD_FAILURE(); };
    host.Tap({100, 100});
    // The lowest number puts this listener ahead of the others, so the scene is already replaced
    // when the press would reach the edit box. Returning false leaves the touch to the rest.
    const Ref<TouchListener> first = ListenToAllTouches(std::numeric_limits<int>::min());
    first->began = [](Touch&) { return ShowScene(create<Scene>()), false; };
    host.Press({500, 500});
    EXPECT_FALSE(host.ShownKeyboard());
}

TEST_F(AwkwardOrderTest, ANotificationNodeThatIsGivenAPlaceAsItLeavesEntersThere) {
    Diary diary;
    const Ref<Probe> banner = create<Probe>(diary, "banner");
    Probe& text = banner->Put<Probe>(At(0, 0), diary, "text");
    SetNotificationNode(banner);
    diary.Take();
    // Runs while the banner is still on its way out. The hook takes the place of the note about
    // leaving, which is why "-text" is absent from the expected diary.
    text.left = [&] { scene->Add(banner); };
    SetNotificationNode(nullptr);
    EXPECT_EQ(diary.Take(), "-banner +banner +text");
    // Otherwise the removal below would put the banner back once more.
    text.left = nullptr;
    banner->Remove();
}

TEST_F(AwkwardOrderTest, ANodeThatAnExitHookBringsBackOntoAnOutgoingSceneExitsAgain) {
    Diary diary;
    const Ref<Probe> window = scene->Add(create<Probe>(diary, "window"));
    Probe& text = window->Put<Probe>(At(0, 0), diary, "text");
    diary.Take();
    // On the first exit the window returns to a scene that is replaced at once, so it has to exit
    // a second time. The inner hook writes down that second exit of the text.
    text.left = [&] {
        text.left = [&diary] { diary.Note("-text"); };
        scene->Add(window);
        ShowScene(create<Scene>());
    };
    window->Remove();
    host.Frames();
    EXPECT_EQ(diary.Take(), "-window +window +text -text -window");
}

TEST_F(AwkwardOrderTest, AnExitHookMayEndTheParentAndThenFindAnother) {
    Node& window = scene->Put<Node>(At(0, 0));
    const Ref<Probe> text = window.Add(create<Probe>());
    text->left = [&] {
        text->left = nullptr;
        // The parent that is just losing the text goes as well, so the removal must not rely on it
        // after the hook. The reference in the test keeps the text alive.
        window.Remove();
        scene->Add(text);
    };
    text->Remove();
    EXPECT_EQ(text->Parent(), scene.Get());
}

TEST_F(AwkwardOrderTest, ChildrenWaitWhenTheirParentMovesBelowANodeThatHasYetToEnter) {
    Diary diary;
    const Ref<Node> window = create<Node>();
    Probe& first = window->Put<Probe>(At(0, 0));
    first.Put<Probe>(At(0, 0), diary, "text");
    Probe& second = window->Put<Probe>(At(0, 0), diary, "second");
    first.entered = [&] {
        first.entered = nullptr;
        // When the first child enters, it moves below its sibling, which has not entered yet. Its
        // own text must therefore wait for the sibling, and enter once, after it.
        second.Add(Ref<Node>(&first));
    };
    scene->Add(window);
    EXPECT_EQ(diary.Take(), "+second +text");
    window->Remove();
}

TEST_F(AwkwardOrderTest, AWidgetStandsTheRemovalOfItsParts) {
    Node* look = nullptr;
    {
        const Ref<Node> made = create<Node>(Size{40, 40});
        look = made.Get();
        scene->Put<MenuItem>(At(100, 100), made);
    }
    // The item's tree holds the last reference by now, so this destroys the look, and the tap that
    // follows must do without it.
    look->Remove();
    host.Tap({100, 100});

    auto& button = scene->Put<Button>(At(0, 0));
    button.Title().Remove();
    EXPECT_EQ(button.SetTitle("OK").GetTitle(), "OK");
}

TEST_F(AwkwardOrderTest, AFrameEndsWhateverTheTimeScale) {
    scene->Run(act::Forever(act::Wait(0.01f)));
    scene->Every(0.01f, &Node::update);
    // A frame of a sixtieth of a second would become 5e7 seconds and hold 5e9 repeats of 0.01
    // seconds. The limit on the scale keeps that number small.
    SetTimeScale(3e9f);
    host.Frames(2);
    EXPECT_LE(TimeScale(), 100);
}

TEST_F(AwkwardOrderTest, WhatStandsAtNoNumberIsNotDrawn) {
    // NaN makes each ordinary comparison false, so a check for "outside the screen" alone would
    // let it through.
    scene->Put<ColorLayer>(At(std::numeric_limits<float>::quiet_NaN(), 0), kWhite);
    EXPECT_EQ(host.GetEngine().Record().TriangleCount(), 0u);
}

TEST(EngineEndTest, WhatADroppedCallLeavesBehindEndsToo) {
    const TemporaryFolder folder;
    bool ended = false;
    {
        const Headless host(TOLVARNE_ASSETS, folder.Path("writable"), {96, 64});
        const Ref<Probe> first = create<Probe>();
        first->died = [&ended] {
            const Ref<Probe> second = create<Probe>();
            second->died = [&ended] { ended = true; };
            ShowScene(second);
            LoadTextureInBackground("none.png", [second](Texture*) {});
        };
        // The call is never run, as no frame follows. After the block's own reference goes, it
        // alone holds the first probe, which dies when the engine drops the call. The second probe
        // is then held by a scene and a loading request made during that ending, and both must be
        // let go too.
        PostToMainThread([first] {});
    }
    EXPECT_TRUE(ended);
}

}  // namespace
