/*
 * Checks the rules by which a player may accept, hand in, buy off and see a task, against a small
 * table of its own. The fixture starts the player at level 1. The tests then change the level, the
 * diamonds, the clock or the held tasks and ask the shared rules again, usually just on both sides
 * of a limit.
 */
#include "common/data/task_table.h"
#include "common/systems/task/task_system.h"
#include "tests/common/account_test.h"

namespace {

class TaskRulesTest : public AccountTest {
protected:
    // The names stand for the ids of the rows written below, so both must keep the same order.
    enum : int { kOnce = 1, kTwiceADay, kForTheGrown, kWithNote, kTimed, kForDiamonds, kPriceless };

    TaskRulesTest() {
        // GoogleTest runs the constructor before SetUp(), so the table is there in time. Only row
        // 5 has a time limit, and only row 6 has a price.
        WriteFile("task.csv",
                  "ID,once,day_num,resetHour,accept_min_lev,accept_max_lev,expAcceptReq,expFinishReqEx,strFinishReqEx,"
                  "time_limit,fastFinish,openLottery,expShowExe\n"
                  "1,1,,,1,99,Level=1,,,,,,\n"
                  "2,,2,5,1,99,,,,,,,Level>9\n"
                  "3,,,,10,20,,,,,,,\n"
                  "4,,,,1,99,,Level>0;Level>5,none;too young,,,,\n"
                  "5,,,,1,99,,,,60,,1,\n"
                  "6,,,,1,99,,,,,30,1,\n"
                  "7,,,,1,99,,,,,,1,\n");
    }

    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(AccountTest::SetUp());
        user->data.level = 1;
    }

    // The lookup is dereferenced unchecked, so the id must be one of the table.
    static const STaskInfo& Task(int id) { return *ResFindTask(id); }
    CUserTask& Tasks() const { return *FindUserTask(*user); }
    bool CanAccept(int id) const { return Rules().CanAcceptTask(Task(id), *user); }
    static CGameSystemTask& Rules() { return *TaskSystem_Shared(); }
};

TEST_F(TaskRulesTest, EachIsAcceptedAsOftenAsItsRowAllows) {
    EXPECT_TRUE(CanAccept(kOnce));
    Tasks().AddTask(Task(kOnce));
    EXPECT_FALSE(CanAccept(kOnce));
    Tasks().EndTask(Task(kOnce));
    EXPECT_FALSE(CanAccept(kOnce));

    Tasks().EndTask(Task(kTwiceADay));
    EXPECT_TRUE(CanAccept(kTwiceADay));
    Tasks().EndTask(Task(kTwiceADay));
    EXPECT_FALSE(CanAccept(kTwiceADay));
    Pass(24 * 3600 * 1000, 3600 * 1000);
    EXPECT_TRUE(CanAccept(kTwiceADay));

    for (const auto& [level, isOpen] : {std::pair{9, false}, {10, true}, {20, true}, {21, false}}) {
        user->data.level = static_cast<uint16_t>(level);
        EXPECT_EQ(CanAccept(kForTheGrown), isOpen) << level;
    }
    while (Tasks().GetNum() < CUserTask::kSlots) Tasks().AddTask(Task(kPriceless));
    // This task is open to levels 1 to 99 and was not done again since the day changed, so the
    // refusal comes from the full slots alone.
    EXPECT_FALSE(CanAccept(kTwiceADay));
}

TEST_F(TaskRulesTest, OneIsHandedInWhenTheFurtherRequirementsAgreeToo) {
    std::string missing;
    Tasks().AddTask(Task(kWithNote));
    EXPECT_TRUE(Rules().CanFinishTask(kWithNote, *user));
    // Of the two formulas, Level>5 fails at level 1, and the text at the same position in the row,
    // "too young", is returned.
    EXPECT_FALSE(Rules().CanFinishTaskEx(Task(kWithNote), *user, &missing));
    EXPECT_EQ(missing, "too young");
    EXPECT_TRUE(Rules().GetCanFinishTask(*user).empty());
    user->data.level = 6;
    EXPECT_EQ(Rules().GetCanFinishTask(*user), std::vector<uint32_t>{kWithNote});
}

TEST_F(TaskRulesTest, ATimedOneMustBeMetInItsLastSecond) {
    SUserTaskInfo& held = *Tasks().AddTask(Task(kTimed));
    held.MeetTargets();
    Pass(60'000);
    EXPECT_TRUE(Rules().CanFinishTask(kTimed, *user));
    Pass(1000);
    EXPECT_FALSE(Rules().CanFinishTask(kTimed, *user));
    // By now 61 seconds have passed, yet a metTime of exactly 60 seconds after the acceptance
    // counts: the recorded time decides, not the present one.
    held.metTime = held.acceptTime + 60;
    EXPECT_TRUE(Rules().CanFinishTask(kTimed, *user));
}

TEST_F(TaskRulesTest, OnlyAnUnfinishedOneWithAPriceIsSold) {
    user->data.diamonds = 30;
    EXPECT_FALSE(Rules().CanFastTask(Task(kForDiamonds), *user));
    for (const int id : {kForDiamonds, kPriceless}) Tasks().AddTask(Task(id));
    EXPECT_TRUE(Rules().CanFastTask(Task(kForDiamonds), *user));
    EXPECT_FALSE(Rules().CanFastTask(Task(kPriceless), *user));
    user->data.diamonds = 29;
    EXPECT_FALSE(Rules().CanFastTask(Task(kForDiamonds), *user));
    user->data.diamonds = 30;
    Tasks().FindTask(kForDiamonds)->MeetTargets();
    EXPECT_FALSE(Rules().CanFastTask(Task(kForDiamonds), *user));
}

TEST_F(TaskRulesTest, ItIsShownWhenItsFormulasAgree) {
    EXPECT_FALSE(Rules().CanShowTask(Task(kForTheGrown), *user));
    // Level 1 is outside the 10 to 20 of kForTheGrown, but once held it is shown all the same.
    // kTwiceADay stays hidden because of its own Level>9.
    for (const int id : {kForTheGrown, kTwiceADay}) Tasks().AddTask(Task(id));
    EXPECT_TRUE(Rules().CanShowTask(Task(kForTheGrown), *user));
    EXPECT_FALSE(Rules().CanShowTask(Task(kTwiceADay), *user));
}

}  // namespace
