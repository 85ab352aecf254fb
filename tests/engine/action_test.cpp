/*
 * Runs actions on one node of a scene and lets time pass through the host, by seconds or by
 * frames, to compare what the node has become. Most tests use a shared counting action to see
 * whether and how often a step was reached. Between them they cover exact end values, time left
 * over by short steps, actions that compete for a node, and actions whose node is stopped,
 * detached or removed while they run.
 */
#include "tests/engine/engine_test.h"

using namespace engine;

namespace {

class ActionTest : public EngineTest {
protected:
    ActionTest() { scene->Add(node); }

    // The fixture's own reference keeps the node alive when an action removes it from the scene.
    const Ref<Node> node = create<Node>();
    int calls = 0;
    const Action count = act::Call([this] { ++calls; });
};

TEST_F(ActionTest, ChangesStartFromTheNodeAndEndExactly) {
    node->Place(At(10, 10).Scale(-2, 2));
    node->SetOpacity(100);
    node->Run(act::Together({act::MoveTo(1, {110.3f, 10}), act::ScaleBy(1, 2), act::RotateBy(1, 90), act::FadeOut(1)}));
    // Half of the second has passed: x is 10 + 100.3 / 2 = 60.15, the scale is halfway from -2 to
    // -4, and the opacity has gone from 100 to 50.
    host.Wait(0.5f);
    EXPECT_NEAR(node->Position().x, 60.15, 1e-3);
    EXPECT_NEAR(node->Scale().x, -3, 1e-3);
    EXPECT_NEAR(node->Rotation(), 45, 1e-3);
    EXPECT_EQ(node->Opacity(), 50);
    host.Wait(0.5f);
    // Compared exactly, because an action must end on its target and not on a sum of rounded
    // steps.
    EXPECT_EQ(node->Position(), (Vec2{110.3f, 10}));
    EXPECT_EQ(node->Scale(), (Vec2{-4, 4}));
    EXPECT_EQ(node->Rotation(), 90);
    EXPECT_EQ(node->Opacity(), 0);
    EXPECT_FALSE(node->HasActions());
}

TEST_F(ActionTest, LeftOverTimePassesOn) {
    const Action step = act::MoveBy(0.01f, {1, 0});
    // Lasts as long as its longer part, 0.01 seconds. Each action in the list thus covers 1 unit
    // per 0.01 seconds, or 100 in a second, provided a frame hands the time a step did not need to
    // the next one.
    const Action pair = act::Together({act::Wait(0.004f), step});
    for (const Action& action : {act::Forever(step), act::Repeat(500, pair), act::Forever(act::EaseOut(step)),
                                 act::Forever(act::Sequence({step, {}, act::Show(), pair}))}) {
        node->StopActions();
        node->SetX(0);
        node->Run(action);
        host.Wait(1);
        EXPECT_NEAR(node->Position().x, 100, 0.01);
    }
}

TEST_F(ActionTest, RepeatsThatTakeNoTimeEnd) {
    // An endless repeat of something that takes next to no time may run once per frame, or the
    // frame would never end. Hence 4 calls in 4 frames.
    const std::pair<Action, int> cases[] = {
        {act::Forever(count), 4},   {act::Forever(act::Sequence({act::Wait(1e-9f), count})), 4},
        {act::Repeat(3, count), 3}, {act::Repeat(0, count), 0},
        {act::Forever({}), 0},
    };
    for (const auto& [action, expected] : cases) {
        node->StopActions();
        node->Run(action);
        host.Frames(4);
        EXPECT_EQ(std::exchange(calls, 0), expected);
    }
}

TEST_F(ActionTest, EaseOutFollowsASine) {
    node->Run(act::Sequence({act::EaseOut(act::RotateBy(3, 100)), count}));
    host.Wait(1);
    // After 1 of 3 seconds the sine is at 30 degrees, and sin(30°) = 0.5 gives half of the 100.
    EXPECT_NEAR(node->Rotation(), 50, 0.01);
    host.Wait(2);
    EXPECT_EQ(node->Rotation(), 100);
    EXPECT_EQ(calls, 1);
}

TEST_F(ActionTest, TheLastTargetWinsEvenWhenItArrivesFirst) {
    node->Run(act::Sequence({act::MoveTo(0.5f, {100, 0}), count}));
    host.Frames();
    // Started later but finished sooner. The older move must not pull the node back to x = 100,
    // yet its sequence still goes on to the call.
    node->Run(act::MoveTo(0.1f, {0, 30}));
    host.Wait(1);
    EXPECT_EQ(node->Position(), (Vec2{0, 30}));
    EXPECT_EQ(calls, 1);
}

TEST_F(ActionTest, MovesByAWayAddUp) {
    const Action move = act::MoveBy(0.2f, {10, 0});
    node->Run(move);
    host.Frames(3);
    node->Run(move);
    node->SetY(7);
    host.Wait(1);
    EXPECT_NEAR(node->Position().x, 20, 1e-3);
    EXPECT_EQ(node->Position().y, 7);
}

TEST_F(ActionTest, TwoDelayedClosesCloseOnce) {
    // Whichever sequence removes the node first ends both, so neither the call after the removal
    // nor the second sequence's calls are made.
    for (int tap = 0; tap < 2; ++tap) node->Run(act::Sequence({act::Wait(0.1f), count, act::Remove(), count}));
    host.Wait(1);
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(node->Parent(), nullptr);
}

TEST_F(ActionTest, ACallMayReplaceAllActions) {
    const Action replace = act::Call([this](Node& self) {
        self.StopActions();
        self.Run(count);
    });
    node->Run(act::Together({replace, act::Hide()}));
    // Stopped before its turn, like the other half of the group above, so the node stays visible.
    // The action started by the call waits for the next frame.
    node->Run(act::Hide());
    host.Frames();
    EXPECT_EQ(calls, 0);
    host.Frames();
    EXPECT_EQ(calls, 1);
    EXPECT_TRUE(node->IsVisible());
}

TEST_F(ActionTest, ASequenceWaitsWhileItsNodeIsDetached) {
    node->Run(act::Sequence({count, act::Call([](Node& self) { self.Detach(); }), count}));
    host.Frames(2);
    EXPECT_EQ(calls, 1);
    scene->Add(node);
    host.Frames();
    EXPECT_EQ(calls, 2);
}

TEST_F(ActionTest, ACallThatHoldsItsNodeLetsGoWhenTheSceneEnds) {
    node->After(100, [held = node] {});
    ShowScene(create<Scene>());
    // Drops the fixture's reference to the old scene, so that it can end. The pending call and the
    // node hold each other until then.
    scene = nullptr;
    host.Frames();
    EXPECT_EQ(node->ReferenceCount(), 1);
}

}  // namespace
