/*
 * Keeps the player's tasks in step with the server and asks it for whatever changes them. Once a
 * second a timer asks to accept the tasks that have become available, reports timed tasks that
 * were met or have expired, and looks for changes in what the player sees. The methods for the UI
 * check the conditions here first, but they only send a request; the list changes when the
 * server's message reaches an RC_ handler. Those handlers and the timer announce changes with
 * CEV_TASKS_CHANGED, so a listener needs no polling of its own.
 */
#include "client/systems/task_client.h"

#include "client/core/game_client.h"
#include "client/core/requests.h"
#include "common/data/resources.h"
#include "common/data/task_table.h"
#include "common/expr/game_expression.h"
#include "common/model/user/user.h"
#include "common/systems/recharge/user_recharge.h"
#include "common/world/world.h"

QO_DEFINE_CLASS(CGameSystemTaskClt, CGameSystemTask, 0)

qo_lib::QoEventDefine CEV_TASKS_CHANGED("TasksChanged", "");
// Carries pointers to the rewards and to the new heroes. Both belong to the handler that
// broadcasts them, so a listener must copy what it wants to keep.
qo_lib::QoEventDefine CEV_TASKS_REWARDED("TasksRewarded", "pp");

namespace {

constexpr uint32_t kEverySecond = 1;  // a timer

CUserTask* PlayersTasks() {
    return GetUser() ? FindUserTask(*GetUser()) : nullptr;
}

}  // namespace

CGameSystemTaskClt* TaskSystem() {
    return FindSystem<CGameSystemTaskClt>(kTaskSystemName);
}

bool CGameSystemTaskClt::Init(const qo_lib::QoIni& config) {
    if (!CGameSystemTask::Init(config)) return false;
    using Self = CGameSystemTaskClt;
    using namespace s2c_task;
    static const Command<Self> kCommands[] = {
        {kUpdate, &Self::RC_UpdateData, "s2c_task_update"},
        {kUpdateOne, &Self::RC_UpdateDataOne, "s2c_task_update_one"},
        {kAccepted, &Self::RC_AcceptTask, "s2c_task_accept_task"},
        {kFinished, &Self::RC_FinishTask, "s2c_task_finish_task"},
        {kCancelled, &Self::RC_CancelTask, "s2c_task_cancel_task"},
        {kFastFinished, &Self::RC_FastTask, "s2c_task_fast_task"},
        {kOneKeyFinished, &Self::RC_OneKeyFinish, "s2c_task_one_key_finish"},
    };
    RegisterCmd(this, kCommands);
    return SetTimer(kEverySecond, 1000);
}

// The check for the task list here is needed by CheckTaskList and CheckStates, which use it
// without looking again. CheckStates sends nothing, so it also runs without a connection.
void CGameSystemTaskClt::OnTimer(uint32_t) {
    CGameUser* user = GetUser();
    if (!user || !FindUserTask(*user)) return;
    // They are repeated until the server answers, so they must not fill the buffer of what waits for a connection.
    if (App()->IsServerConnected() && !App()->Link().hold) {
        CheckAndAcceptTask(*user);
        CheckTaskList(*user);
    }
    CheckStates(*user);
}

// Nothing is marked as asked for. A task is added only in RC_AcceptTask, so until then the same
// request may go out again every second.
void CGameSystemTaskClt::CheckAndAcceptTask(CGameUser& user) const {
    for (const STaskInfo* task : ResGetAllTask()) {
        if (CanAcceptTask(*task, user)) Ask(c2s_task::kAccept, static_cast<uint16_t>(task->id));
    }
}

void CGameSystemTaskClt::CheckTaskList(CGameUser& user) const {
    const uint32_t now = GetServerTime();
    STimedTasks timed;
    for (SUserTaskInfo& held : FindUserTask(user)->slots) {
        // Equal times mean that the task hasn't been reported as met. Setting metTime below takes
        // it out of the later passes.
        if (!held.IsInUse() || held.row->timeLimit <= 0 || held.metTime != held.acceptTime) continue;
        if (CanFinishTask(*held.row, user)) {
            held.metTime = now;
            timed.met.push_back(static_cast<uint16_t>(held.id));
        } else if (int64_t{now} - held.acceptTime > held.row->timeLimit) {
            // A task that can be finished counts as met even when its time is over, because that
            // is tested first. With a limit of 60 and acceptance at 1000, it still runs at 1060
            // and expires at 1061. The 64-bit difference stays negative, not huge, if the clock is
            // behind the acceptance.
            timed.expired.push_back(static_cast<uint16_t>(held.id));
        }
    }
    if (!timed.expired.empty() || !timed.met.empty()) Ask(c2s_task::kReportTimed, timed);
}

// A level, a won stage or the hour may advance or finish a task without a message of this system.
void CGameSystemTaskClt::CheckStates(CGameUser& user) {
    std::vector<std::pair<EState, int>> states;
    for (const SUserTaskInfo& held : FindUserTask(user)->slots) {
        states.emplace_back(StateOf(held, user), held.GetProgress(user));
    }
    // The exchange stores the new states and returns the old ones for the comparison. It must copy
    // the new ones, since they are compared afterwards; with std::move that would be an emptied
    // vector. States are compared slot by slot, so a task that changes its slot counts as a change
    // too.
    if (std::exchange(m_states, states) != states) Broadcast(CEV_TASKS_CHANGED);
}

// True means only that the request was accepted for sending; the task stays in the list until
// RC_FinishTask. The text in missing can be filled only by the last check, so it may be untouched
// after a refusal.
bool CGameSystemTaskClt::FinishTask(uint32_t taskId, std::string* missing) const {
    const STaskInfo* task = ResFindTask(static_cast<int>(taskId));
    if (!GetUser() || !task || !CanFinishTask(*task, *GetUser()) || !CanFinishTaskEx(*task, *GetUser(), missing)) {
        return false;
    }
    return Ask(c2s_task::kFinish, static_cast<uint16_t>(taskId));
}

bool CGameSystemTaskClt::FastTask(uint32_t taskId) const {
    const STaskInfo* task = ResFindTask(static_cast<int>(taskId));
    return GetUser() && task && CanFastTask(*task, *GetUser()) && Ask(c2s_task::kFast, static_cast<uint16_t>(taskId));
}

// Refused while the connection is down or on hold, so that the request isn't kept for later, when
// the finished tasks may be different ones.
bool CGameSystemTaskClt::OnOneKeyFinish() const {
    if (!GetUser() || GetCanFinishTask(*GetUser()).empty()) return false;
    if (!App()->IsServerConnected() || App()->Link().hold) return false;
    return Ask(c2s_task::kOneKeyFinish);
}

// A finishable task is shown even if CanShowTask would hide it, because that is asked last.
// IsInUse comes first, since the row is used right after.
CGameSystemTaskClt::EState CGameSystemTaskClt::StateOf(const SUserTaskInfo& held, CGameUser& user) const {
    if (!held.IsInUse()) return kHidden;
    if (CanFinishTask(*held.row, user)) return kFinishable;
    return CanShowTask(*held.row, user) ? kUnderWay : kHidden;
}

std::vector<SReward> CGameSystemTaskClt::RewardsShown(const STaskInfo& task, CGameUser& user) {
    std::vector<SReward> rewards;
    for (size_t i = 0; i < task.showRewardIcons.size(); ++i) {
        // The amount is an expression worked out for this player, so it can differ between players
        // and over time. The two lists go together by index, and there must be an amount for each
        // icon.
        const int count = GameExpr()->GetExprInteger(task.showRewardNums[i], SExprContent(&user));
        rewards.push_back({task.showRewardIcons[i], count});
    }
    return rewards;
}

bool CGameSystemTaskClt::IsCard(uint32_t taskId) {
    return taskId >= YUE_KA_ID && taskId <= YEAR_KA_ID;
}

// Null when the setting is off, when the player holds a card of whatever kind, or when the table
// has no such task. Otherwise it is the card that matches the kind in the player's monthly
// recharge.
const STaskInfo* CGameSystemTaskClt::UnboughtCard(const CGameUser& user) const {
    const CUserTask* tasks = FindUserTask(user);
    if (!tasks || !bool{GetSpecialSetting("user", "showunbuy")}) return nullptr;
    for (const SUserTaskInfo& held : tasks->slots) {
        if (held.IsInUse() && IsCard(held.id)) return nullptr;
    }
    return ResFindTask(static_cast<int>(CardTaskOf(user.GetRecharge().GetMonthRecharge().kind)));
}

void CGameSystemTaskClt::RC_UpdateData(STasks&& tasks) {
    // Takes the content when there is no player to fill, so that the message is still read to its
    // end.
    CUserTask nobodys;
    CUserTask* own = PlayersTasks();
    if (tasks.Read(own ? *own : nobodys)) Broadcast(CEV_TASKS_CHANGED);
}

void CGameSystemTaskClt::RC_UpdateDataOne(uint16_t id, STaskProgress&& progress) {
    SUserTaskInfo told;
    // The row and id are set here because the whole slot is replaced by this object further down.
    // Reading into it first leaves the held task untouched if the message breaks off.
    told.row = ResFindTask(id);
    told.id = id;
    if (!progress.Read(told)) return;
    CUserTask* tasks = PlayersTasks();
    SUserTaskInfo* held = tasks ? tasks->FindTask(id) : nullptr;
    if (!held) return;
    *held = std::move(told);
    Broadcast(CEV_TASKS_CHANGED);
}

void CGameSystemTaskClt::RC_AcceptTask(CGameUser& user, uint16_t id) {
    const STaskInfo* task = ResFindTask(id);
    CUserTask* tasks = FindUserTask(user);
    // The request may have been repeated, so a second acceptance of a held task is ignored.
    // OnAcceptTask thus runs only for a task that was really added.
    if (!task || !tasks || tasks->IsExistTask(id) || !tasks->AddTask(*task)) return;
    OnAcceptTask(user, id);
    Broadcast(CEV_TASKS_CHANGED);
}

void CGameSystemTaskClt::RC_FinishTask(CGameUser& user, uint16_t id) {
    const STaskInfo* task = ResFindTask(id);
    CUserTask* tasks = FindUserTask(user);
    if (!task || !tasks || !tasks->IsExistTask(id)) return;
    tasks->EndTask(*task);
    OnFinishTask(user, id);
    Broadcast(CEV_TASKS_CHANGED);
}

void CGameSystemTaskClt::RC_CancelTask(CGameUser& user, const std::vector<uint16_t>& ids) {
    CUserTask* tasks = FindUserTask(user);
    for (const uint16_t id : ids) {
        const STaskInfo* task = ResFindTask(id);
        if (!tasks || !task || !tasks->IsExistTask(id)) continue;
        tasks->EndTask(*task);
        OnCancelTask(user, id);
    }
    // Once for the whole list, so that listeners don't refresh for each cancelled task.
    Broadcast(CEV_TASKS_CHANGED);
}

// Announces nothing itself; if a state or progress changes, CheckStates notices it within about a
// second.
void CGameSystemTaskClt::RC_FastTask(CGameUser& user, uint16_t id) {
    OnFastTask(user, id);
}

// Only gathers what to show and ends no task. Rewards of the same kind stay separate entries, in
// the order of the tasks, and unknown ids are skipped.
void CGameSystemTaskClt::RC_OneKeyFinish(CGameUser& user, const SFinishedTasks& finished) {
    std::vector<SReward> rewards;
    for (const int32_t id : finished.taskIds) {
        const STaskInfo* task = ResFindTask(id);
        if (!task) continue;
        for (const SReward& reward : RewardsShown(*task, user)) rewards.push_back(reward);
    }
    Broadcast(CEV_TASKS_REWARDED, &rewards, &finished.newHeroes);
}
