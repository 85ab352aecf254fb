#pragma once

#include <string>
#include <vector>

#include "common/model/reward.h"
#include "common/systems/task/task_system.h"

// Something about the player's tasks is no longer as it was shown, be it a task, its progress or whether it can be
// handed in.
extern qo_lib::QoEventDefine CEV_TASKS_CHANGED;
// Several have been handed in at once: const std::vector<SReward>* what they bring, const std::vector<int32_t>* the
// codes of the heroes among that whom he has not had before.
extern qo_lib::QoEventDefine CEV_TASKS_REWARDED;

// The tasks of the player at this device. It accepts every task that he may have, by itself, reports those with a time
// limit, and keeps his record as the server tells it.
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
    const STaskInfo* UnboughtCard(const CGameUser& user) const;  // shown as an offer while he holds no card task

private:
    void CheckAndAcceptTask(CGameUser& user) const;
    void CheckTaskList(CGameUser& user) const;
    void CheckStates(CGameUser& user);

    int RC_UpdateData(qo_lib::QoPacket& in);
    int RC_UpdateDataOne(qo_lib::QoPacket& in);
    int RC_AcceptTask(qo_lib::QoPacket& in);
    int RC_FinishTask(qo_lib::QoPacket& in);
    int RC_CancelTask(qo_lib::QoPacket& in);
    int RC_FastTask(qo_lib::QoPacket& in);
    int RC_OneKeyFinish(qo_lib::QoPacket& in);

    std::vector<std::pair<EState, int>> m_states;  // with the progress, by slot, as they were last told
};

CGameSystemTaskClt* TaskSystem();  // null without a world
