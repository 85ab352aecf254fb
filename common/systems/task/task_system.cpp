#include "common/systems/task/task_system.h"

#include <algorithm>

#include "common/data/task_table.h"
#include "common/expr/game_expression.h"
#include "common/model/creature/creature_events.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"
#include "common/world/world.h"

QO_DEFINE_CLASS(CGameSystemTask, CGameSystemImp, 0)

namespace {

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

bool IsInTime(const SUserTaskInfo& held, const STaskInfo& task) {
    const uint32_t end = held.metTime != held.acceptTime ? held.metTime : GetServerTime();
    return task.timeLimit <= 0 || int64_t{end} - held.acceptTime <= task.timeLimit;
}

bool HasMetTargets(const SUserTaskInfo& held, const STaskInfo& task) {
    for (const ListTarget& target : kListTargets) {
        const std::vector<uint8_t>& done = held.*target.done;
        const std::vector<int>& needed = task.*target.needed;
        for (size_t i = 0; i < std::min(done.size(), needed.size()); ++i) {
            if (done[i] < needed[i]) return false;
        }
    }
    return std::all_of(std::begin(kCountTargets), std::end(kCountTargets),
                       [&](const CountTarget& target) { return held.*target.done >= task.*target.needed; });
}

}  // namespace

CGameSystemTask* TaskSystem_Shared() {
    return FindSystem<CGameSystemTask>("task");
}

bool CGameSystemTask::Init(const qo_lib::QoIni& /*config*/) {
    Listen(EVENT_CRE_ENTERWORLD, this, &CGameSystemTask::GiveRecord);
    Listen(EVENT_CRE_LEAVEWORLD, this, &CGameSystemTask::DropRecord);
    return true;
}

void CGameSystemTask::Exit() {
    while (!m_records.empty()) DropRecord(m_records.begin()->first);
}

void CGameSystemTask::GiveRecord(CGameCreature* creature) {
    CGameUser* user = ObjectCast<CGameUser>(creature);
    if (!user) return;
    std::unique_ptr<CUserTask>& record = m_records[user];
    record = std::make_unique<CUserTask>();
    user->SetGameSystemData(GetIndex(), record.get());
}

void CGameSystemTask::DropRecord(CGameCreature* creature) {
    CGameUser* user = ObjectCast<CGameUser>(creature);
    if (m_records.erase(user)) user->SetGameSystemData(GetIndex(), nullptr);
}

bool CGameSystemTask::CanFinishTask(const STaskInfo& task, CGameUser& user) const {
    CUserTask* record = FindUserTask(user);
    const SUserTaskInfo* held = record ? record->FindTask(task.id) : nullptr;
    return held && IsInTime(*held, task) && HasMetTargets(*held, task) &&
           GameExpr()->GetExprListBool(task.finishRequirements, SExprContent(&user));
}

bool CGameSystemTask::CanFinishTask(uint32_t taskId, CGameUser& user) const {
    const STaskInfo* task = ResFindTask(static_cast<int>(taskId));
    return task && CanFinishTask(*task, user);
}
