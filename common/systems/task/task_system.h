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

// The game system "task": it contains the rules that client and server both check, and owns each player's task record
// while the player is in the world (FindUserTask).
class CGameSystemTask : public CGameSystemImp {
    QO_CLASS(CGameSystemTask)

public:
    bool Init(const qo_lib::QoIni& config) override;
    void Exit() override;

    // The user's record. It creates one if there is none yet, so that it can be loaded before the player enters.
    CUserTask& RecordOf(CGameUser& user);

    bool CanAcceptTask(const STaskInfo& task, CGameUser& user) const;
    // Whether the player has the task, has reached its targets in time, and meets its formulas.
    bool CanFinishTask(const STaskInfo& task, CGameUser& user) const;
    bool CanFinishTask(uint32_t taskId, CGameUser& user) const;
    // The further conditions, which only count when the player completes the task. "missing" gets the text of the first
    // one that isn't met.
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

// The tasks that pay the holder of a card each day.
constexpr uint32_t YUE_KA_ID = 1496;
constexpr uint32_t QUARTER_KA_ID = 1497;
constexpr uint32_t YEAR_KA_ID = 1498;
uint32_t CardTaskOf(uint8_t cardKind);  // that of the month card for any other kind
