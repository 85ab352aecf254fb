/*
 * Checks the player's tasks on the client, the window that lists them and their agreement with the
 * server. The tests often change the client's own task objects directly, which puts the client
 * ahead of the server, and then watch what the window shows and what the server's answer restores.
 * Tasks and Window look their objects up anew at each call, so they follow a new login or a
 * reopened window.
 */
#include "client/core/requests.h"
#include "client/systems/task_client.h"
#include "client/ui/task/task_window.h"
#include "common/data/task_table.h"
#include "common/systems/recharge/user_recharge.h"
#include "common/world/events.h"
#include "common/world/game_host.h"
#include "tests/client/ui/hub_test.h"

using namespace engine;

namespace {

constexpr uint32_t kReachLevel5 = 101;
constexpr uint32_t kPatrol = 1001;
constexpr uint32_t kLunch = 1101;

class TasksTest : public HubTest {
protected:
    void SetUp() override {
        // A fatal failure in the base SetUp returns from that function alone; the macro stops this
        // one as well.
        ASSERT_NO_FATAL_FAILURE(HubTest::SetUp());
        // The tests use the result of FindTask(kPatrol) without a check, so the task must have
        // arrived before they begin.
        ASSERT_TRUE(AwaitOverTime(5, [] { return Tasks().IsExistTask(kPatrol); }));
    }

    static CUserTask& Tasks() { return *FindUserTask(*GetUser()); }
    static CGameTaskOpenUI* Window() { return FindWindow<CGameTaskOpenUI>(kFuncTasks); }
    static bool ShowsTask(uint32_t id) { return Shows(ResFindTask(static_cast<int>(id))->name); }
};

TEST_F(TasksTest, ARowGoesWithItsTaskAndTheDoneComeFirst) {
    OpenWindow<CGameTaskOpenUI>(kFuncTasks)->setTaskType(0);
    Frame();
    EXPECT_TRUE(ShowsTask(kLunch) && ShowsTask(kPatrol));
    Tasks().DelTask(kLunch);
    Broadcast(CEV_TASKS_CHANGED);
    Frame();
    EXPECT_FALSE(ShowsTask(kLunch));

    Tasks().FindTask(kPatrol)->MeetTargets();
    Pass(1000);  // it is noticed without a message
    EXPECT_TRUE(Hud()->RedDots().at(kFuncTasks));
    EXPECT_TRUE(Shows("UI_TASK_HAND_IN"));
}

// The client is ahead of the server: the window must not wait for a reward that never comes.
TEST_F(TasksTest, ARefusalEndsTheWaitAndBringsTheTrueTasks) {
    // Fulfils the task in the client's copy alone. The server still counts no wins, so it refuses
    // the reward.
    Tasks().FindTask(kPatrol)->MeetTargets();
    OpenWindow<CGameTaskOpenUI>(kFuncTasks)->setTaskType(0);
    Pass(1000);
    ASSERT_TRUE(TapText(ResFindTask(kPatrol)->name));
    EXPECT_FALSE(::App()->Link().AwaitedReplies().IsEmpty());
    ASSERT_TRUE(Await([] { return ::App()->Link().AwaitedReplies().IsEmpty(); }) && Settle());
    // The count is back at 0, which shows that the server's task has replaced the one altered
    // above.
    EXPECT_EQ(Tasks().FindTask(kPatrol)->subBattleWins[0], 0);
    EXPECT_TRUE(Shows("MSG_NOT_POSSIBLE"));
}

TEST_F(TasksTest, WithoutAConnectionItAsksForNothing) {
    Tasks().EndTask(*ResFindTask(kReachLevel5));
    ::App()->Link().hold = true;
    // Measured after the task has ended and the link is held, so that a request made during the
    // wait would show as extra bytes.
    const int buffered = GetUser()->GetBufferedBytes();
    Wait(3);
    EXPECT_EQ(GetUser()->GetBufferedBytes(), buffered);
    EXPECT_FALSE(TaskSystem()->OnOneKeyFinish());
    ::App()->Link().hold = false;
}

// From March into April, with two absences.
TEST_F(TasksTest, ForFortyDaysBothEndsAgreeAndLunchIsServedOnceADay) {
    constexpr uint32_t kDayMs = 86'400'000;
    // Turns the tasks into bytes, so that both states can be compared as a whole.
    const auto record = [] { return Written([](qo_lib::QoPacket& out) { Tasks().WriteNetData(out, true); }); };
    for (int day = 0; day < 40; ++day) {
        SCOPED_TRACE(day);
        ASSERT_TRUE(AwaitOverTime(5, [] { return TaskSystem()->CanFinishTask(kLunch, *GetUser()); }));
        ASSERT_TRUE(TaskSystem()->FinishTask(kLunch));
        ASSERT_TRUE(Await([] { return !Tasks().IsExistTask(kLunch); }));
        // Leaves time for a second lunch to be offered on the same day, which must not happen.
        Wait(2);
        EXPECT_FALSE(Tasks().IsExistTask(kLunch));

        const std::string mine = record();
        Ask(c2s_task::kAccept, uint16_t{0});  // it is refused with all that the server knows
        // With the list emptied, a count above zero proves that the answer has come, and the
        // record below holds the server's data alone.
        Tasks() = {};
        ASSERT_TRUE(Await([] { return Tasks().GetNum() > 0; }));
        EXPECT_EQ(record(), mine);

        // The two absences last three days each, so the forty rounds span 38 + 2 * 3 = 44 days.
        if (day == 9 || day == 27) {
            ExitApp();
            clock.Pass(3 * kDayMs);
            ASSERT_TRUE(EnterGame());
        } else {
            clock.Pass(kDayMs);
        }
    }
}

// Whole days are shown, rounded down: 2 days and 3 hours read as 2. Renewal is offered in that
// case, but not yet with exactly 3 days left.
TEST_F(TasksTest, TheRowOfACardTellsHowLongItLasts) {
    constexpr uint32_t kDay = 86400;
    struct {
        uint32_t secondsLeft;
        std::string text;
        bool isTaken;
        bool canRenew;
    } const cases[] = {
        {0, LanStringFind("UI_TASK_YUEKA_NONE"), false, false},
        {2 * kDay + 3 * 3600, FormatText(LanStringFind("UI_TASK_YUEKA_HAVE"), 2), true, true},
        {3 * kDay, FormatText(LanStringFind("UI_TASK_YUEKA_HAVE"), 3), true, false},
    };
    for (const uint32_t id : {kLunch, kPatrol}) Tasks().DelTask(id);
    for (const auto& row : cases) {
        SCOPED_TRACE(row.text);
        SMonthRecharge& card = GetUser()->GetRecharge().GetMonthRecharge();
        // Counted from the server's time in each round, so that time spent on earlier cases does
        // not shorten this one. Zero stands for no card.
        card.endTime = row.secondsLeft > 0 ? GetServerTime() + row.secondsLeft : 0;
        card.kind = 3;
        OpenWindow<CGameTaskOpenUI>(kFuncTasks)->setTaskType(0);
        // The card was changed in memory without a message, so the window is told to read it
        // again.
        Window()->UpdateUI();
        Frame();
        EXPECT_TRUE(ShowsTask(1497) && Shows(row.text));
        EXPECT_EQ(Shows("UI_TASK_YUEKA_GET"), row.isTaken);
        EXPECT_EQ(Shows("UI_TASK_TEXT_XUFEI"), row.canRenew);
        if (row.canRenew) KeepPicture("task-card");
    }
}

}  // namespace
