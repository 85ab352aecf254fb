#pragma once

#include <map>
#include <memory>

#include "common/systems/task/user_task.h"
#include "common/world/game_system.h"

class CGameCreature;

// The game system "task": it holds the rules that client and server both check, and owns the task record of each
// player for as long as he is in the world (FindUserTask).
class CGameSystemTask : public CGameSystemImp {
    QO_CLASS(CGameSystemTask)

public:
    bool Init(const qo_lib::QoIni& config) override;
    void Exit() override;

    // He holds the task, has met its targets in time, and its formulas agree.
    bool CanFinishTask(const STaskInfo& task, CGameUser& user) const;
    bool CanFinishTask(uint32_t taskId, CGameUser& user) const;

private:
    void GiveRecord(CGameCreature* creature);
    void DropRecord(CGameCreature* creature);

    std::map<CGameUser*, std::unique_ptr<CUserTask>> m_records;
};

CGameSystemTask* TaskSystem_Shared();  // null without a world
