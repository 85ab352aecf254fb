#include "common/battle/ai/fsm.h"

#include <gtest/gtest.h>

#include <string>

namespace {

struct NotingState : CState {
    NotingState(const char* stateName, std::string& allNotes) : CState(stateName), notes(allNotes) {}
    void Begin() override { notes += std::string("+") + name; }
    void Execute() override { notes += name; }
    void End() override { notes += std::string("-") + name; }

    std::string& notes;
};

TEST(Fsm, ChangesItsStateWithTheNextUpdateToTheLastThatWasRequested) {
    std::string notes;
    NotingState a("a", notes), b("b", notes);
    CFsm machine;
    machine.GotoState(a);
    machine.GotoState(b);
    EXPECT_FALSE(machine.IsState(b));
    machine.Update();
    machine.Update();
    EXPECT_EQ(notes, "-a+bbb");

    notes.clear();
    machine.GotoState(a);
    machine.GotoState(b);  // the current state takes no request back
    machine.Update();
    EXPECT_EQ(notes, "-b+aa");
    EXPECT_EQ(machine.GetPreviousState(), &b);
}

}  // namespace
