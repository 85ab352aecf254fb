/*
 * Tracks a player's active tasks in a fixed set of slots, along with the tasks finished for good
 * and today's counts of the limited ones. A slot is in use while its row points into the task
 * table, and that row says how many counters there are and what they must reach. AddTask fills a
 * slot, other code raises its counters, HasMetTargets compares them with the row, and EndTask
 * notes the completion and frees the slot. Daily counts are cleared of past days whenever one is
 * looked up. The same data travels in packets, where the order of the fields is the format.
 */
#include "common/systems/task/user_task.h"

#include <algorithm>
#include <numeric>

#include "common/data/task_table.h"
#include "common/model/record/record_io.h"
#include "common/model/user/game_day.h"
#include "common/model/user/user.h"
#include "common/systems/camp_war/camp_war_user.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/game_host.h"
#include "common/world/world.h"

using qo_lib::QoPacket;

namespace {

// What a task counts: the column "tinyType".
enum ETaskGoal {
    // These values are compared with the table's column, so they can't be renumbered here alone.
    // GetProgress shows 0 for a kind that isn't listed.
    kGoalLevel = 1,
    kGoalHeroes = 3,
    kGoalHeroesOfColor = 4,
    kGoalStageWins = 5,
    kGoalPvpFights = 7,
    kGoalEliteWins = 8,
    kGoalLotteries = 9,
    kGoalSkillUps = 10,
    kGoalGoldHand = 12,
    kGoalExplorations = 13,
    kGoalCampWarFights = 21,
};

// Pairs a list of counters with the column that it must reach. HasMetTargets and MeetTargets both
// walk the tables of these pairs, so a new pair serves both, but its counter must also be added to
// Serialize.
struct ListTarget {
    std::vector<uint8_t> SUserTaskInfo::*done;
    std::vector<int> STaskInfo::*needed;
};

struct CountTarget {
    uint32_t SUserTaskInfo::*done;
    uint32_t STaskInfo::*needed;
};

constexpr ListTarget kListTargets[] = {
    {&SUserTaskInfo::subBattleWins, &STaskInfo::subBattleWinCounts},
    {&SUserTaskInfo::equipUps, &STaskInfo::equipUpCounts},
    {&SUserTaskInfo::petUps, &STaskInfo::petUpCounts},
    {&SUserTaskInfo::skillUps, &STaskInfo::skillUpCounts},
};

constexpr CountTarget kCountTargets[] = {
    {&SUserTaskInfo::diamondsRecharged, &STaskInfo::rechargeDiamond},
    {&SUserTaskInfo::diamondsSpent, &STaskInfo::costDiamond},
    {&SUserTaskInfo::lotteries, &STaskInfo::openLottery},
    {&SUserTaskInfo::pvpFights, &STaskInfo::completePvp},
    {&SUserTaskInfo::lbsFights, &STaskInfo::completeLbs},
    {&SUserTaskInfo::towerFloors, &STaskInfo::completeBabel},
    {&SUserTaskInfo::goldHandUses, &STaskInfo::useGoldHand},
    {&SUserTaskInfo::explorations, &STaskInfo::completeExplore},
    {&SUserTaskInfo::garrisons, &STaskInfo::sendGarrison},
};

// Makes each list as long as the longer of its two columns, so that a counter exists for every id.
// Three ids with two counts give three counters, of which HasMetTargets compares the first two.
// Counters already there keep their values, and new ones start at 0.
void FitCounters(SUserTaskInfo& task) {
    const auto fit = [](std::vector<uint8_t>& counters, const std::vector<int>& ids, const std::vector<int>& counts) {
        counters.resize(std::max(ids.size(), counts.size()));
    };
    fit(task.subBattleWins, task.row->subBattleWinIds, task.row->subBattleWinCounts);
    fit(task.equipUps, task.row->equipUpIds, task.row->equipUpCounts);
    fit(task.petUps, task.row->petUpIds, task.row->petUpCounts);
    fit(task.skillUps, task.row->skillUpIds, task.row->skillUpCounts);
}

int Sum(const std::vector<uint8_t>& counters) {
    return std::accumulate(counters.begin(), counters.end(), 0);
}

// Narrowed to the 16 bits in which DailyCount keeps a day.
int16_t Today(const STaskInfo& task) {
    return static_cast<int16_t>(GetNowDay(task.resetHour));
}

}  // namespace

void SUserTaskInfo::Init(const STaskInfo& task) {
    *this = {};
    row = &task;
    id = task.id;
    FitCounters(*this);
}

// Level, heroes and camp war fights are read from the user at this moment. They have no counter in
// the task, so HasMetTargets doesn't look at them.
int SUserTaskInfo::GetProgress(const CGameUser& user) const {
    switch (row ? row->tinyType : 0) {
        case kGoalLevel:
            return user.GetLevel();
        case kGoalHeroes:
        case kGoalHeroesOfColor:
            return user.GetHeroes().GetHeroNumByColor(row->targetParam1, row->targetParam2);
        case kGoalStageWins:
        case kGoalEliteWins:
            return Sum(subBattleWins);
        case kGoalPvpFights:
            return static_cast<int>(pvpFights);
        case kGoalLotteries:
            return static_cast<int>(lotteries);
        case kGoalSkillUps:
            return Sum(skillUps);
        case kGoalGoldHand:
            return static_cast<int>(goldHandUses);
        case kGoalExplorations:
            return static_cast<int>(explorations);
        case kGoalCampWarFights:
            return user.campWar.record ? user.campWar.record->fightCount : 0;
        default:
            return 0;
    }
}

bool SUserTaskInfo::HasMetTargets() const {
    for (const ListTarget& target : kListTargets) {
        const std::vector<uint8_t>& done = this->*target.done;
        const std::vector<int>& needed = row->*target.needed;
        // The shorter length is the bound, since the columns for ids and counts may differ in
        // length.
        for (size_t i = 0; i < std::min(done.size(), needed.size()); ++i) {
            if (done[i] < needed[i]) return false;
        }
    }
    return std::all_of(std::begin(kCountTargets), std::end(kCountTargets),
                       [this](const CountTarget& target) { return this->*target.done >= row->*target.needed; });
}

void SUserTaskInfo::MeetTargets() {
    for (const ListTarget& target : kListTargets) {
        std::vector<uint8_t>& done = this->*target.done;
        const std::vector<int>& needed = row->*target.needed;
        for (size_t i = 0; i < std::min(done.size(), needed.size()); ++i) {
            // The counters are bytes, so the target is clamped before the cast: 300 becomes 255,
            // where a bare cast would give 44. Taking the larger value keeps progress that is
            // already beyond the target.
            done[i] = std::max(done[i], static_cast<uint8_t>(std::clamp(needed[i], 0, UINT8_MAX)));
        }
    }
    for (const CountTarget& target : kCountTargets) {
        this->*target.done = std::max(this->*target.done, row->*target.needed);
    }
}

// One list of fields serves both directions, so a change of order changes the format for both. The
// id isn't part of it: WriteNetData puts it in front, because the reader needs it to find the row.
// Without a row the fields are still read, which keeps the packet at the right place for the next
// task.
bool SUserTaskInfo::Serialize(QoPacket& packet) {
    packet << acceptTime << metTime << subBattleWins << petUps << skillUps << equipUps;
    packet << diamondsRecharged << diamondsSpent << lotteries << pvpFights << towerFloors << goldHandUses;
    packet << explorations << garrisons << lbsFights;
    if (row && packet.IsReading()) FitCounters(*this);
    return !packet.IsError();
}

SUserTaskInfo* CUserTask::FindTask(uint32_t id) {
    const auto found = std::find_if(slots.begin(), slots.end(), [id](auto& task) { return task.Is(id); });
    return found == slots.end() ? nullptr : &*found;
}

bool CUserTask::IsExistTask(uint32_t id) const {
    return std::any_of(slots.begin(), slots.end(), [id](auto& task) { return task.Is(id); });
}

int CUserTask::GetNum() const {
    return static_cast<int>(std::count_if(slots.begin(), slots.end(), [](auto& task) { return task.IsInUse(); }));
}

SUserTaskInfo* CUserTask::AddTask(const STaskInfo& task) {
    const auto slot = std::find_if(slots.begin(), slots.end(), [](auto& held) { return !held.IsInUse(); });
    if (slot == slots.end()) return nullptr;
    slot->Init(task);
    // Equal times mark the targets as not met yet, which is how IsInTime tells the two states
    // apart.
    slot->acceptTime = slot->metTime = GetServerTime();
    return &*slot;
}

// Clearing a slot removes its row, so FindTask no longer matches it and the loop ends. If the id
// is held more than once, every slot with it is freed.
void CUserTask::DelTask(uint32_t id) {
    while (SUserTaskInfo* task = FindTask(id)) *task = {};
}

// A task that is neither "once" nor limited per day leaves no trace apart from the freed slot.
void CUserTask::EndTask(const STaskInfo& task) {
    if (task.once) {
        AddFinishedTask(task.id);
    } else if (task.dayNum > 0) {
        AddFinishedLimitTask(task.id);
    }
    DelTask(task.id);
}

bool CUserTask::RestartDailyTasks() {
    bool restarted = false;
    for (SUserTaskInfo& task : slots) {
        if (!task.IsInUse() || task.row->once || task.row->dayNum == 0) continue;
        // The day of acceptance is reckoned with the task's own reset hour, so tasks accepted
        // together may restart at different times.
        if (!HasDayChanged(GetDayOf(task.acceptTime, task.row->resetHour), task.row->resetHour)) continue;
        // The argument refers to the table's row, not to the slot, so it survives the clearing in
        // Init. The times must be set afterwards, as Init zeroes them.
        task.Init(*task.row);
        task.acceptTime = task.metTime = GetServerTime();
        restarted = true;
    }
    return restarted;
}

void CUserTask::CheckLimitTaskInfo() {
    const auto past = [](const DailyCount& count) {
        const STaskInfo* task = ResFindTask(count.id);
        // A count is also dropped when the table no longer has its task, since there is no reset
        // hour to judge it by.
        return !task || HasDayChanged(static_cast<uint32_t>(count.day), task->resetHour);
    };
    m_dailyCounts.erase(std::remove_if(m_dailyCounts.begin(), m_dailyCounts.end(), past), m_dailyCounts.end());
}

// The result points into the vector, so it holds only until the next count is added or dropped.
CUserTask::DailyCount* CUserTask::FindDailyCount(uint32_t id) {
    CheckLimitTaskInfo();
    for (DailyCount& count : m_dailyCounts) {
        if (count.id == id) return &count;
    }
    return nullptr;
}

void CUserTask::AddFinishedLimitTask(uint32_t id) {
    // Daily counts keep ids in 16 bits. Without this check, 70000 would be stored as 4464 and
    // count for another task.
    const STaskInfo* task = id <= UINT16_MAX ? ResFindTask(static_cast<int>(id)) : nullptr;
    if (!task) return;
    DailyCount* count = FindDailyCount(id);
    if (!count) count = &m_dailyCounts.emplace_back(DailyCount{static_cast<uint16_t>(id), Today(*task), 0});
    // Stops at 255, because wrapping to 0 would open the task again on the same day.
    if (count->times < UINT8_MAX) ++count->times;
}

int CUserTask::GetLimitTaskCurNum(uint32_t id) {
    const DailyCount* count = FindDailyCount(id);
    return count ? count->times : 0;
}

bool CUserTask::CanAcceptLimitTask(uint32_t id, int timesPerDay) {
    const DailyCount* count = FindDailyCount(id);
    // With three times a day, a count of 2 still allows the task and a count of 3 refuses it.
    return !count || count->times < timesPerDay;
}

void CUserTask::SerializeHead(QoPacket& packet, bool withFinished) {
    if (SerializePresence(packet, withFinished)) packet << m_finished;
    SerializeList<int16_t>(packet, m_dailyCounts,
                           [&](DailyCount& count) { packet << count.id << count.day << count.times; });
}

// No number of tasks is written, so nothing may follow this form in the packet: the reader takes
// all that is left as tasks.
bool CUserTask::WriteNetData(QoPacket& out, bool withFinished) {
    SerializeHead(out, withFinished);
    for (SUserTaskInfo& task : slots) {
        if (task.IsInUse()) task.Serialize(out << task.id);
    }
    return !out.IsError();
}

// Reads into a separate record and replaces this one only at the end, so an error halfway leaves
// the player's tasks untouched. On success the tasks are packed from slot 0 on, so a pointer got
// from FindTask earlier may then refer to a different task.
bool CUserTask::ReadNetData(QoPacket& in) {
    CUserTask read;
    // The form may come without the finished set, and the current one must then survive the
    // replacement below.
    read.m_finished = m_finished;
    read.SerializeHead(in, false);
    size_t held = 0;
    while (!in.IsError() && in.GetUnreadSize() > 0) {
        SUserTaskInfo task;
        in << task.id;
        task.row = ResFindTask(static_cast<int>(task.id));
        // Serialize has to run first, even for a task without a row or beyond the last slot,
        // because its bytes must be consumed before the next id can be read.
        if (task.Serialize(in) && task.IsInUse() && held < kSlots) read.slots[held++] = std::move(task);
    }
    if (in.IsError()) return false;
    *this = std::move(read);
    return true;
}

// The slot has no type of its own. The cast holds because RecordOf stores a CUserTask under the
// same index.
CUserTask* FindUserTask(const CGameUser& user) {
    const CGameSystemImp* system = FindSystem<CGameSystemImp>("task");
    return system ? static_cast<CUserTask*>(user.GetGameSystemData(system->GetIndex())) : nullptr;
}
