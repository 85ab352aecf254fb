#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "common/systems/task/user_task.h"
#include "common/world/events.h"
#include "common/world/game_system.h"

class CGameCreature;

// Each with the user and the task's id.
extern qo_lib::QoEventDefine EV_CreAcceptTask;
extern qo_lib::QoEventDefine EV_CreFinishTask;
extern qo_lib::QoEventDefine EV_CreCancelTask;
extern qo_lib::QoEventDefine EV_CreFastTask;

// The game system "task": it holds the rules that client and server both check, and owns the task record of each
// player for as long as he is in the world (FindUserTask).
class CGameSystemTask : public CGameSystemImp {
    QO_CLASS(CGameSystemTask)

public:
    bool Init(const qo_lib::QoIni& config) override;
    void Exit() override;

    // The user's record; a new one if he has none yet, so that it can be loaded before he enters.
    CUserTask& RecordOf(CGameUser& user);

    bool CanAcceptTask(const STaskInfo& task, CGameUser& user) const;
    // He holds the task, has met its targets in time, and its formulas agree.
    bool CanFinishTask(const STaskInfo& task, CGameUser& user) const;
    bool CanFinishTask(uint32_t taskId, CGameUser& user) const;
    // The further requirements, which only count when he hands it in. "missing" gets the text of the first that fails.
    bool CanFinishTaskEx(const STaskInfo& task, CGameUser& user, std::string* missing = nullptr) const;
    bool CanFastTask(const STaskInfo& task, CGameUser& user) const;  // for its price in diamonds
    bool CanShowTask(const STaskInfo& task, CGameUser& user) const;
    std::vector<uint32_t> GetCanFinishTask(CGameUser& user) const;  // the ids, in the order of the slots

    static void OnAcceptTask(CGameUser& user, uint32_t taskId);
    static void OnFinishTask(CGameUser& user, uint32_t taskId);
    static void OnCancelTask(CGameUser& user, uint32_t taskId);
    static void OnFastTask(CGameUser& user, uint32_t taskId);

private:
    void GiveRecord(CGameCreature* creature);
    void DropRecord(CGameCreature* creature);

    std::map<CGameUser*, std::unique_ptr<CUserTask>> m_records;
};

CGameSystemTask* TaskSystem_Shared();  // null without a world
