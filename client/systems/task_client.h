#pragma once

#include <string>
#include <vector>

#include "common/model/reward.h"
#include "common/protocol/task.h"
#include "common/systems/task/task_system.h"

// The player's tasks have changed: a task, its progress or whether it can be completed.
extern qo_lib::QoEventDefine CEV_TASKS_CHANGED;
// Several tasks have been completed at once: const std::vector<SReward>* their rewards, const std::vector<int32_t>* the
// codes of the heroes among them that the player didn't have before.
extern qo_lib::QoEventDefine CEV_TASKS_REWARDED;

// The tasks of the player on this device. It accepts every available task by itself, reports those with a time limit,
// and keeps the player's record identical to the server's.
class CGameSystemTaskClt : public CGameSystemTask {
    QO_CLASS(CGameSystemTaskClt)

public:
    bool Init(const qo_lib::QoIni& config) override;
    void OnTimer(uint32_t id) override;

    // These are true when the request was sent.
    bool FinishTask(uint32_t taskId, std::string* missing = nullptr) const;  // as CanFinishTaskEx
    bool FastTask(uint32_t taskId) const;
    bool OnOneKeyFinish() const;  // all that can be handed in; it is lost with the connection

    enum EState : uint8_t { kHidden, kUnderWay, kFinishable };
    EState StateOf(const SUserTaskInfo& held, CGameUser& user) const;
    static std::vector<SReward> RewardsShown(const STaskInfo& task, CGameUser& user);

    static bool IsCard(uint32_t taskId);
    const STaskInfo* UnboughtCard(const CGameUser& user) const;  // shown as an offer while the player has no card task

private:
    void CheckAndAcceptTask(CGameUser& user) const;
    void CheckTaskList(CGameUser& user) const;
    void CheckStates(CGameUser& user);

    void RC_UpdateData(STasks&& tasks);
    void RC_UpdateDataOne(uint16_t id, STaskProgress&& progress);
    void RC_AcceptTask(CGameUser& user, uint16_t id);
    void RC_FinishTask(CGameUser& user, uint16_t id);
    void RC_CancelTask(CGameUser& user, const std::vector<uint16_t>& ids);
    void RC_FastTask(CGameUser& user, uint16_t id);
    void RC_OneKeyFinish(CGameUser& user, const SFinishedTasks& finished);

    std::vector<std::pair<EState, int>> m_states;  // with the progress, by slot, as of the last check
};

CGameSystemTaskClt* TaskSystem();  // null without a world
