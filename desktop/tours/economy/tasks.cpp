// Tasks: what he has done by the way is handed in, one by one and all at once, and a task of the day leads on.

#include "common/data/task_table.h"
#include "common/model/user/user.h"
#include "common/systems/task/task_system.h"
#include "desktop/touring/tour.h"
#include "desktop/tours/economy/steps.h"
#include "engine/scrolling/table_view.h"

namespace desktop {
namespace {

const Target kTasks = Window(kFuncTasks);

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
    tour.Expect("the next one has come", [&] { return Holds(tour, kReachLevel20); });
    tour.ExpectSameOnServers();
}

void FollowATaskOfTheDay(Tour& tour) {
    tour.Tap(kTasks.Text("task_show_2"));
    tour.Picture("daily-tasks");
    constexpr int kImproveSkills = 1003;
    const Target row = kTasks.Kind<engine::TableCell>().With(kTasks.Text(ResFindTask(kImproveSkills)->name));
    tour.Tap(row.Text("UI_TASK_TEXT_GOTO"));
    tour.Expect(Window(kFuncHeroes));
    tour.ExpectNo(kTasks);
    tour.Tap(Window(kFuncHeroes).Picture("button_18.png"));
    tour.Expect(row);  // where he has left
    tour.Tap(kTasks.Tag(10));
    tour.ExpectNo(kTasks);
}

}  // namespace

void DoTasks(Tour& tour) {
    HandIn(tour);
    FollowATaskOfTheDay(tour);
}

}  // namespace desktop
