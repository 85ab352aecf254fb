// Tasks: the player claims the rewards of completed ones, one by one and all at once, and follows a daily task.

#include "client/ui/hud/day_task.h"
#include "common/data/task_table.h"
#include "common/model/user/user.h"
#include "common/systems/task/task_system.h"
#include "desktop/touring/tour.h"
#include "desktop/tours/economy/steps.h"
#include "engine/scrolling/table_view.h"

namespace desktop {
namespace {

// Claims finished tasks, follows one to its place and back, and carries another out until its
// reward is taken. DoTasks runs the three parts in a fixed order, because the tasks' window stays
// open from HandIn until UseTheGoldenHand closes it. Holds looks into the user's own list while
// RowOf looks at the screen, so the data and the window are both checked.
const Target kTasks = Window(kFuncTasks);
constexpr int kMonthCard = 1496;

// A claimed task leaves this list, so the steps wait for false after a claim and for true when a
// new task is due.
bool Holds(Tour& tour, uint32_t taskId) {
    return FindUserTask(tour.User())->IsExistTask(taskId);
}

void HandIn(Tour& tour) {
    constexpr uint32_t kReachLevel5 = 101;
    constexpr uint32_t kReachLevel20 = 103;
    tour.TapMenu(kFuncTasks);
    tour.Picture("tasks");
    tour.Tap(kTasks.Text(ResFindTask(kReachLevel5)->name));
    tour.Expect("the task is done", [&] { return !Holds(tour, kReachLevel5); });
    tour.Picture("task-reward");
    tour.Tap("BUTTON_OK");

    tour.Tap(kTasks.Text("task_show_onekey"));
    tour.Expect(Window(kFuncShowItem));
    tour.Picture("tasks-collected");
    tour.Tap(Window(kFuncShowItem).Text("BUTTON_OK"));
    // Closing the reward window proves little by itself; the arrival of task 103 shows that the
    // claims have brought on a further task.
    tour.Expect("the next one has come", [&] { return Holds(tour, kReachLevel20); });
    tour.ExpectSameOnServers();
}

// The rows share their button texts, so a row is found by the task's name and the button is then
// sought inside it. The id must exist in the task table, as its entry is read directly.
Target RowOf(int taskId) {
    return kTasks.Kind<engine::TableCell>().With(kTasks.Text(ResFindTask(taskId)->name));
}

// Returns from the place where the task leads.
void FollowATaskOfTheDay(Tour& tour) {
    constexpr int kImproveSkills = 1003;
    tour.Tap(kTasks.Text("task_show_2"));
    tour.Picture("daily-tasks");
    tour.Tap(RowOf(kImproveSkills).Text("UI_TASK_TEXT_GOTO"));
    tour.Expect(Window(kFuncHeroes));
    tour.ExpectNo(kTasks);
    tour.Tap(Window(kFuncHeroes).Picture("button_18.png"));
    // Leaving the heroes brings the tasks' window back without another tap on the menu, and the
    // next part starts from there.
    tour.Expect(RowOf(kImproveSkills));
}

void UseTheGoldenHand(Tour& tour) {
    constexpr int kUseTheHand = 1004;
    const Target hand = Window(kFuncGoldenHand);
    // The row may lie outside the visible part of the table, so the table is dragged until it
    // appears.
    tour.DragUntil(kTasks.Kind<engine::TableView>(), {0, 100}, RowOf(kUseTheHand));
    tour.Tap(RowOf(kUseTheHand).Text("UI_TASK_TEXT_GOTO"));
    tour.Picture("task-golden-hand");
    tour.Tap(hand.Text("Golden_Label_15"));
    tour.Tap("BUTTON_OK");
    // The count is compared with 1 and not with an earlier value, so the hand must be unused when
    // this step begins.
    tour.Expect("it has given", [&] { return tour.User().goldHand.uses == 1; });
    tour.Tap("BUTTON_OK");
    tour.Tap(hand.Text("BUTTON_CANCEL"));
    tour.ExpectNo(hand);
    tour.Picture("task-done");
    tour.Tap(kTasks.Text(ResFindTask(kUseTheHand)->name));
    tour.Expect("the task is done", [&] { return !Holds(tour, kUseTheHand); });
    tour.Tap("BUTTON_OK");
    tour.Tap(kTasks.Tag(10));
    tour.ExpectNo(kTasks);
    tour.ExpectSameOnServers();
}

}  // namespace

// The panel in the city leads to the tasks of the new day, which all start from the beginning.
void BeginANewDaysTasks(Tour& tour) {
    constexpr uint32_t kUseTheHand = 1004;
    // UseTheGoldenHand has removed this task by claiming it, so its presence shows that the list
    // has been renewed.
    tour.Expect("the new day has its tasks", [&] { return Holds(tour, kUseTheHand); });
    const Target tab = Screen().Picture("task_open.png");
    tour.Tap(tab);
    tour.Picture("panel-folded");
    // The second tap unfolds the panel again, which the following tap needs.
    tour.Tap(tab);
    tour.Tap(Screen().Kind<CGameUIDayTask>());
    tour.Expect(RowOf(kMonthCard));
    tour.Picture("new-days-tasks");
    tour.Tap(kTasks.Tag(10));
    tour.ExpectNo(kTasks);
}

void DoTasks(Tour& tour) {
    HandIn(tour);
    FollowATaskOfTheDay(tour);
    UseTheGoldenHand(tour);
}

}  // namespace desktop
