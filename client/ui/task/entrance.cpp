// The entrance to the tasks. Its red dot means that one can be completed.

#include <algorithm>

#include "client/ui/framework/entrances.h"
#include "common/model/user/user.h"
#include "common/systems/task/task_system.h"

namespace {

bool TaskTip(CGameUser& user) {
    const CUserTask* tasks = FindUserTask(user);
    if (!tasks || !TaskSystem_Shared()) return false;
    return std::any_of(tasks->slots.begin(), tasks->slots.end(), [&user](const SUserTaskInfo& task) {
        return task.IsInUse() && TaskSystem_Shared()->CanFinishTask(*task.row, user);
    });
}

const RegisterEntrance entrance(kFuncTasks, [](SEntrance& tasks) { tasks.isMarked = TaskTip; });

}  // namespace
