#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "common/world/wire.h"

class CGameUser;
struct STaskInfo;

// One active task of a player, with the progress since it was accepted.
struct SUserTaskInfo {
    void Init(const STaskInfo& task);
    bool IsInUse() const { return row != nullptr; }
    bool Is(uint32_t taskId) const { return IsInUse() && id == taskId; }
    int GetProgress(const CGameUser& user) const;  // the figure that the windows show

    bool HasMetTargets() const;
    void MeetTargets();  // sets the progress to everything that the row asks for

    bool Serialize(qo_lib::QoPacket& packet);  // after reading, the lists are as long as the row's

    const STaskInfo* row = nullptr;
    uint32_t id = 0;
    uint32_t acceptTime = 0;
    uint32_t metTime = 0;  // the accept time until the targets of a task with a time limit are met

    // A counter for each of the row's targets.
    std::vector<uint8_t> subBattleWins;
    std::vector<uint8_t> equipUps;
    std::vector<uint8_t> petUps;
    std::vector<uint8_t> skillUps;

    uint32_t diamondsRecharged = 0;
    uint32_t diamondsSpent = 0;
    uint32_t lotteries = 0;
    uint32_t pvpFights = 0;
    uint32_t lbsFights = 0;
    uint32_t towerFloors = 0;
    uint32_t goldHandUses = 0;
    uint32_t explorations = 0;
    uint32_t garrisons = 0;
};

// A player's tasks: the active ones, those completed forever, and how often the daily ones were completed today.
//
// The task system owns it and keeps it in its data slot of the user.
class CUserTask {
public:
    static constexpr int kSlots = 30;

    SUserTaskInfo* FindTask(uint32_t id);
    bool IsExistTask(uint32_t id) const;
    int GetNum() const;
    SUserTaskInfo* AddTask(const STaskInfo& task);  // null when all slots are in use
    void DelTask(uint32_t id);
    void EndTask(const STaskInfo& task);  // completed or too late: it counts as one of today's, or forever
    bool RestartDailyTasks();             // restarts active tasks from a past day; true when there were any

    // An id above 8191 is never finished.
    void AddFinishedTask(int64_t id) { m_finished.Set(id); }
    bool IsTaskFinished(int64_t id) const { return m_finished.Test(id); }

    void AddFinishedLimitTask(uint32_t id);
    int GetLimitTaskCurNum(uint32_t id);
    bool CanAcceptLimitTask(uint32_t id, int timesPerDay);
    void CheckLimitTaskInfo();  // forgets the counts of past days; each task has its own hour for that

    // The form runs to the end of the packet. Reading leaves out tasks that the table lacks, and a damaged form changes
    // nothing.
    bool WriteNetData(qo_lib::QoPacket& out, bool withFinished);
    bool ReadNetData(qo_lib::QoPacket& in);
    bool Serialize(qo_lib::QoPacket& packet) {
        return packet.IsReading() ? ReadNetData(packet) : WriteNetData(packet, true);
    }

    std::array<SUserTaskInfo, kSlots> slots;

private:
    struct DailyCount {
        uint16_t id = 0;
        int16_t day = 0;
        uint8_t times = 0;
    };

    DailyCount* FindDailyCount(uint32_t id);
    void SerializeHead(qo_lib::QoPacket& packet, bool withFinished);

    SBitSet<1024> m_finished;
    std::vector<DailyCount> m_dailyCounts;
};

CUserTask* FindUserTask(const CGameUser& user);  // null until the task system has created one for the player
