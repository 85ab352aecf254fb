/*
 * Drives timers by hand and reads the order of their calls from a string to which each firing adds
 * its id. UpdateTimerObject advances the objects together, while UpdateTimer advances one and
 * answers how many calls it made. Hooks run inside those calls to reset, stop or delete what is
 * being walked.
 */
#include "common/world/game_object.h"

#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <string>

namespace {

struct Timed : CGameObject {
    void OnTimer(uint32_t id) override {
        calls += std::to_string(id);
        // The id is noted first and the hook copied, because the hook may delete this object
        // together with the function stored in it.
        if (const auto call = onTimer) call();
    }

    std::string calls;
    std::function<void()> onTimer;
};

TEST(GameTimers, FireOnceForEachPeriodAndKeepTheRest) {
    Timed object;
    EXPECT_FALSE(object.SetTimer(9, 0));
    object.SetTimer(2, 100);
    object.SetTimer(1, 200);
    CGameObject::UpdateTimerObject(250);
    // At 250, timer 2 has fired twice and timer 1 once, each with 50 left over. Timer 2 keeps its
    // 50 while inactive, so it needs exactly 50 more.
    EXPECT_EQ(object.calls, "221");

    object.ActiveTimer(2, false);
    CGameObject::UpdateTimerObject(150);
    object.ActiveTimer(2, true);
    CGameObject::UpdateTimerObject(49);
    EXPECT_EQ(object.calls, "2211");
    CGameObject::UpdateTimerObject(1);
    EXPECT_EQ(object.calls, "22112");
}

TEST(GameTimers, OneThatIsStoppedOrSetAnewInItsOwnCallObeysAtOnce) {
    Timed object;
    object.SetTimer(1, 10);
    object.onTimer = [&] { object.SetTimer(1, 500); };
    // The first call sets a new period of 500 and so drops the 99 other periods of 10 and their
    // time: 499 more stay silent.
    EXPECT_EQ(object.UpdateTimer(1000), 1);
    object.onTimer = [&] { object.StopTimer(1); };
    object.UpdateTimer(499);
    EXPECT_EQ(object.calls, "1");
    object.UpdateTimer(5000);
    EXPECT_EQ(object.calls, "11");
    EXPECT_EQ(object.UpdateTimer(5000), 0);
    EXPECT_FALSE(object.FindTimer(1));

    object.SetTimer(2, 0x80000000);
    object.UpdateTimer(1000);
    EXPECT_EQ(object.calls, "11");
}

TEST(GameTimers, ACallMayDeleteAnyObjectOfThePass) {
    for (const int victim : {0, 1, 2}) {
        std::unique_ptr<Timed> objects[4];
        for (auto& object : objects) {
            object = std::make_unique<Timed>();
            object->SetTimer(1, 10);
            object->SetTimer(2, 10);
        }
        objects[1]->onTimer = [&] { objects[victim].reset(); };
        CGameObject::UpdateTimerObject(20);
        for (const auto& object : objects) EXPECT_TRUE(!object || object->calls == "1122") << victim;
    }
}

}  // namespace
