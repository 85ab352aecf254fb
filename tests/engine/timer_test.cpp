/*
 * Drives one probe node through simulated frames and counts how often its timer methods ring and
 * how many seconds its updates add up to. The fixture puts the node in the scene with counting
 * callbacks, and a test replaces a callback when the handler itself must stop, start or remove
 * something. Forty frames make one second here, so a frame lasts 0.025 s and the expected counts
 * follow from that.
 */
#include <limits>

#include "engine/tree/clock.h"
#include "tests/engine/engine_test.h"
#include "tests/engine/probe.h"

using namespace engine;

namespace {

class TimerTest : public EngineTest {
protected:
    TimerTest() {
        node->rang = [this](float) { ++rings; };
        node->updated = [this](float seconds) { updated += seconds; };
        scene->Add(node);
    }

    const Ref<Probe> node = create<Probe>();
    int rings = 0;
    float updated = 0;
};

// At 0.04 s a ring is due every 1.6 frames. A timer that began again from zero at each ring would
// wait two whole frames and reach 20 a second instead of 25.
TEST_F(TimerTest, CarriesTheRemainderOverInEverySecond) {
    for (const auto& [interval, perSecond] : {std::pair(0.04f, 25), {0.05f, 20}, {0.1f, 10}, {0.2f, 5}, {1.0f, 1}}) {
        node->StopTimers();
        node->Every(interval, &Probe::Ring);
        for (int second = 0; second < 100; ++second) {
            host.Frames(40);
            ASSERT_EQ(std::exchange(rings, 0), perSecond) << interval;
        }
    }
}

// Restarting in every frame must keep the time already counted, or the 0.5 s would never run out.
// StartUpdates and EveryFrame on the same method count as one timer, or the sum would pass 1.
TEST_F(TimerTest, StartingAgainNeitherDoublesNorDelays) {
    for (int frame = 0; frame < 40; ++frame) {
        node->Every(0.5f, &Probe::Ring);
        node->StartUpdates();
        node->EveryFrame(&Probe::update);
        host.Frames();
    }
    EXPECT_EQ(rings, 2);
    EXPECT_NEAR(updated, 1, 1e-4);
}

TEST_F(TimerTest, OneStopsItselfAndLeavesTheOthers) {
    node->rang = [this](float) {
        ++rings;
        node->StopTimer(&Probe::Ring);
    };
    node->Every(0.1f, &Probe::Ring);
    node->StartUpdates();
    host.Wait(1);
    node->StopUpdates();
    host.Wait(1);
    EXPECT_EQ(rings, 1);
    EXPECT_NEAR(updated, 1, 1e-4);
}

TEST_F(TimerTest, DoesNotRaceAfterAStall) {
    node->Every(0.1f, &Probe::Ring);
    // Ten intervals fit into this one step, yet two rings in all are expected three frames later.
    host.GetEngine().Step(1);
    host.Frames(3);
    EXPECT_EQ(rings, 2);
}

TEST_F(TimerTest, OneStartedFromAnotherWaitsForTheNextFrame) {
    node->rang = [this](float) {
        if (++rings < 3) node->Once(0, &Probe::Ring);
        node->StartUpdates();
    };
    node->Once(0, &Probe::Ring);
    host.Frames();
    EXPECT_EQ(rings, 1);
    // The updates were started inside the first ring, so they have no share in that frame.
    EXPECT_EQ(updated, 0);
    host.Frames(10);
    EXPECT_EQ(rings, 3);
}

TEST_F(TimerTest, StoppingAllFromInsideLeavesActions) {
    node->rang = [this](float) { node->StopTimers(); };
    node->EveryFrame(&Probe::Ring);
    // Started after the ringing timer, so the ring stops it before its first call.
    node->StartUpdates();
    node->After(0.1f, [this] { ++rings; });
    host.Wait(0.1f);
    EXPECT_EQ(updated, 0);
    EXPECT_EQ(rings, 1);
}

TEST_F(TimerTest, DetachPausesAndRemoveStopsAllButAnimate) {
    int animations = 0;
    node->animated = [&](float) { ++animations; };
    node->SetAnimating(true);
    node->EveryFrame(&Probe::Ring);
    node->Detach();
    host.Frames(3);
    scene->Add(node);
    host.Frames();
    EXPECT_EQ(rings, 1);

    node->Remove();
    host.Frames();
    scene->Add(node);
    host.Frames();
    EXPECT_EQ(rings, 1);
    // One animation came before Remove and one after the return, while the ring timer did not come
    // back.
    EXPECT_EQ(animations, 2);
}

TEST_F(TimerTest, ANodeThatAnEarlierOneRemovesIsNotCalled) {
    node->updated = [this](float) { scene->RemoveChildren(); };
    node->StartUpdates();
    Probe* later = scene->Add(create<Probe>());
    later->animated = [](float) { ADD_FAILURE(); };
    later->SetAnimating(true);
    host.Frames(2);
}

TEST_F(TimerTest, OneScaleDrivesTimersAndActions) {
    SetTimeScale(2);
    node->StartUpdates();
    // Doubled time makes a frame 0.05 s, so some frames must ring twice to reach 50 rings in 40
    // frames.
    node->Every(0.04f, &Probe::Ring);  // more often than there are frames
    node->Run(act::MoveBy(4, {100, 0}));
    host.Frames(40);
    EXPECT_NEAR(updated, 2, 1e-4);
    EXPECT_EQ(rings, 50);
    EXPECT_NEAR(node->Position().x, 50, 1e-3);
}

TEST_F(TimerTest, AFrameCountsAsNothingAtLeastAndASecondAtMost) {
    using Limits = std::numeric_limits<float>;
    node->StartUpdates();
    for (const auto& [given, counted] :
         {std::pair(-1.0f, 0), {Limits::quiet_NaN(), 0}, {3600.0f, 1}, {Limits::infinity(), 1}}) {
        host.GetEngine().Step(given);
        EXPECT_EQ(std::exchange(updated, 0), counted) << given;
    }
}

}  // namespace
