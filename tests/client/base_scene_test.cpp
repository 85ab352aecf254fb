/*
 * Tests how scenes load and release picture sheets, what the back key does, and how the client's
 * clocks behave in long frames and pauses. The scene tests share the fixture's scene, whose
 * callback adds one number to loaded for each loading that finishes. Background loading makes
 * progress only while Pass runs frames, so checks before and after it see different states.
 */
#include "client/core/base_scene.h"

#include "common/world/game_object.h"
#include "tests/client/client_test.h"

namespace {

constexpr char kButtons[] = "res/plist/picture_4.plist";
constexpr char kTitle[] = "res/plist/picture_8.plist";

class BaseSceneTest : public ClientTest {
protected:
    BaseSceneTest() {
        // The two numbers come back to the callback, so their sum of 7 shows that both have
        // arrived.
        scene->setLoadingCallBack([this](uint32_t first, uint32_t second) { loaded.push_back(first + second); }, 3, 4);
        engine::ShowScene(scene);
    }

    static bool HasButtons() { return static_cast<bool>(engine::FindFrame("button_47.png")); }

    engine::Ref<CGameBaseScene> scene = engine::create<CGameBaseScene>();
    std::vector<uint32_t> loaded;
};

TEST_F(BaseSceneTest, ASheetStaysWhileASceneListsIt) {
    auto other = engine::create<CGameBaseScene>();
    other->LoadPlist({kButtons}, false);  // without a callback
    scene->LoadPlist({kButtons}, false);
    EXPECT_TRUE(scene->isFinishLoading());
    EXPECT_EQ(loaded, std::vector<uint32_t>{7});

    // The fixture's scene still lists the sheet, so its frames must stay.
    other = nullptr;
    EXPECT_TRUE(HasButtons());
    // A new list replaces the old one, and with its last user gone the sheet is dropped.
    scene->LoadPlist({kTitle}, false);
    EXPECT_FALSE(HasButtons());
}

TEST_F(BaseSceneTest, BackgroundLoadingFinishesWhateverItIsGiven) {
    scene->LoadPlist({}, true);
    // An empty list is finished at once, without a frame in between.
    EXPECT_EQ(loaded.size(), 1u);

    scene->LoadPlist({kTitle}, true);  // overtaken by the next
    scene->LoadPlist({kButtons, "res/plist/missing.plist"}, true);
    EXPECT_FALSE(scene->isFinishLoading() || HasButtons());
    Pass(100);
    EXPECT_TRUE(scene->isFinishLoading() && HasButtons());
    EXPECT_FALSE(engine::FindFrame("picture_01.png"));
    // One for the empty list and one for the last. The overtaken list reports nothing, and the
    // missing file doesn't hold up the rest.
    EXPECT_EQ(loaded.size(), 2u);
}

TEST_F(BaseSceneTest, ASceneMayEndBeforeItsPicturesCome) {
    // The only reference goes at the end of this statement, while the loading is still under way.
    engine::create<CGameBaseScene>()->LoadPlist({kButtons}, true);
    Pass(100);
    EXPECT_FALSE(HasButtons());
}

TEST_F(BaseSceneTest, BackAsksWhetherToLeave) {
    for (const bool leave : {false, true}) {
        host.Strike(engine::Key::kBack);
        EXPECT_EQ(java.TakeCalls().size(), 1u);
        java.AnswerDialog(leave);
        Pass(50);
        EXPECT_EQ(host.GetEngine().HasQuit(), leave);
    }
}

TEST(ClientClocksTest, TheNetworkIsTickedOnceAFrameAtMostAndCatchesUp) {
    const auto ticks = [](std::initializer_list<float> frames) {
        CClientClocks clocks;
        std::string pattern;
        for (const float seconds : frames) pattern += clocks.IsNetworkTickDue(seconds) ? 'x' : '.';
        return pattern;
    };
    // Both patterns fit a tick every 0.05 seconds with the rest carried over. Four frames make
    // 0.064 and leave 0.014, so three more are enough for the next tick. The 0.2 below is worked
    // off one tick a frame.
    EXPECT_EQ(ticks({0.016f, 0.016f, 0.016f, 0.016f, 0.016f, 0.016f, 0.016f}), "...x..x");
    EXPECT_EQ(ticks({0.2f, 0.016f, 0.016f, 0.016f, 0.016f, 0.016f}), "xxxxx.");
}

using FrameStepTest = ClientTest;

TEST_F(FrameStepTest, PausesStopTimersAndTheBattleClockButNotTheServerTime) {
    struct Ticking : CGameObject {
        void OnTimer(uint32_t) override { ++fired; }
        int fired = 0;
    } object;
    ASSERT_TRUE(StartApp());
    CClientClocks& clocks = App()->Clocks();
    clocks.SetServerTime(5000);
    object.SetTimer(1, 100);
    const uint32_t start = GetLocalMSecond();
    // "local" is the total since the start, so it stays the same over a paused second. The timer
    // fires once for each 100 milliseconds of it.
    const auto expectAfterASecond = [&](uint32_t local) {
        Pass(1000);
        EXPECT_EQ(GetLocalMSecond() - start, local);
        EXPECT_EQ(object.fired, static_cast<int>(local / 100));
    };

    clocks.SetBattlePause(false);  // none has begun
    expectAfterASecond(1000);
    // Pauses are counted: two begun and one ended leave one, so the clock still stands.
    for (const bool on : {true, true, false}) clocks.SetBattlePause(on);
    expectAfterASecond(1000);
    clocks.SetBattlePause(false);
    clocks.SetSkillPause(true);
    expectAfterASecond(1000);
    clocks.SetSkillPause(false);
    expectAfterASecond(2000);
    // Four seconds have passed in all, three of them with or without a pause that the server's
    // clock ignores.
    EXPECT_EQ(GetServerTime(), 5004u);

    // 16.6 milliseconds count as 16; the fraction is cut, not rounded.
    App()->OnFrameMove(0.0166f);
    EXPECT_EQ(GetLocalMSecond() - start, 2016u);
}

}  // namespace
