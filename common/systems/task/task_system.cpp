/*
 * Keeps a task record for each player in the world and answers whether a task may be accepted,
 * finished, finished for diamonds or shown. Event listeners create and drop the records. m_records
 * owns them, while the user's data slot has a plain pointer, through which FindUserTask and so the
 * checks here reach them. The checks combine the record's counters with the columns and formulas
 * of the task's row and leave the active tasks as they are; the On... methods only broadcast what
 * has happened.
 */
#include "common/systems/task/task_system.h"

#include "common/data/task_table.h"
#include "common/expr/game_expression.h"
#include "common/model/creature/creature_events.h"
#include "common/model/user/user.h"
#include "common/protocol/task.h"
#include "common/systems/recharge/recharge_table.h"
#include "common/world/game_host.h"
#include "common/world/world.h"

QO_DEFINE_CLASS(CGameSystemTask, CGameSystemImp, 0)

qo_lib::QoEventDefine EV_CreAcceptTask("accept task", "pi");
qo_lib::QoEventDefine EV_CreFinishTask("finish task", "pi");
qo_lib::QoEventDefine EV_CreCancelTask("cancel task", "pi");
qo_lib::QoEventDefine EV_CreFastTask("fast task", "pi");

namespace {

// A metTime that differs from acceptTime is when the targets were met, and it stops the clock;
// until then the current time counts. With a limit of 600, a task accepted at 1000 and met at 1500
// took 500 and stays in time however late the player completes it. A limit of 0 or less means
// none.
bool IsInTime(const SUserTaskInfo& held, const STaskInfo& task) {
    const uint32_t end = held.metTime != held.acceptTime ? held.metTime : GetServerTime();
    return task.timeLimit <= 0 || int64_t{end} - held.acceptTime <= task.timeLimit;
}

SUserTaskInfo* FindHeld(const STaskInfo& task, const CGameUser& user) {
    CUserTask* record = FindUserTask(user);
    return record ? record->FindTask(task.id) : nullptr;
}

}  // namespace

CGameSystemTask* TaskSystem_Shared() {
    return FindSystem<CGameSystemTask>(kTaskSystemName);
}

bool CGameSystemTask::Init(const qo_lib::QoIni& /*config*/) {
    Listen(EVENT_CRE_ENTERWORLD, this, &CGameSystemTask::GiveRecord);
    Listen(EVENT_CRE_LEAVEWORLD, this, &CGameSystemTask::DropRecord);
    // A creature may be dropped on leaving and again here, because DropRecord does nothing the
    // second time.
    Listen(EVENT_CRE_BEFORE_DESTROY, this, &CGameSystemTask::DropRecord);
    return true;
}

// Goes through DropRecord, so that no user keeps a pointer to a deleted record. Each call erases
// the first entry, which ends the loop.
void CGameSystemTask::Exit() {
    while (!m_records.empty()) DropRecord(m_records.begin()->first);
}

// The map owns the record and the user's slot gets the bare pointer, so both must be set together.
// A later call returns the same record, so entering the world doesn't wipe one that was loaded
// before.
CUserTask& CGameSystemTask::RecordOf(CGameUser& user) {
    std::unique_ptr<CUserTask>& record = m_records[&user];
    if (!record) {
        record = std::make_unique<CUserTask>();
        user.SetGameSystemData(GetIndex(), record.get());
    }
    return *record;
}

void CGameSystemTask::GiveRecord(CGameCreature* creature) {
    if (CGameUser* user = ObjectCast<CGameUser>(creature)) RecordOf(*user);
}

void CGameSystemTask::DropRecord(CGameCreature* creature) {
    CGameUser* user = ObjectCast<CGameUser>(creature);
    // For a creature that isn't a user the cast gives null. Null is never a key in the map, so
    // nothing is erased and the pointer isn't used.
    if (m_records.erase(user)) user->SetGameSystemData(GetIndex(), nullptr);
}

bool CGameSystemTask::CanAcceptTask(const STaskInfo& task, CGameUser& user) const {
    CUserTask* record = FindUserTask(user);
    if (!record || record->IsExistTask(task.id) || record->GetNum() >= CUserTask::kSlots) return false;
    if (user.GetLevel() < task.acceptMinLevel || user.GetLevel() > task.acceptMaxLevel) return false;
    // A task marked "once" is judged by the finished set alone, and its dayNum is ignored. For the
    // others, a dayNum of 0 sets no daily limit.
    if (task.once ? record->IsTaskFinished(task.id)
                  : task.dayNum > 0 && !record->CanAcceptLimitTask(task.id, task.dayNum)) {
        return false;
    }
    return GameExpr()->GetExprListBool(task.acceptRequirements, SExprContent(&user));
}

bool CGameSystemTask::CanFinishTask(const STaskInfo& task, CGameUser& user) const {
    const SUserTaskInfo* held = FindHeld(task, user);
    return held && IsInTime(*held, task) && held->HasMetTargets() &&
           GameExpr()->GetExprListBool(task.finishRequirements, SExprContent(&user));
}

bool CGameSystemTask::CanFinishTask(uint32_t taskId, CGameUser& user) const {
    const STaskInfo* task = ResFindTask(static_cast<int>(taskId));
    return task && CanFinishTask(*task, user);
}

bool CGameSystemTask::CanFinishTaskEx(const STaskInfo& task, CGameUser& user, std::string* missing) const {
    int failed = 0;
    if (GameExpr()->GetExprListBool(task.extraFinishRequirements, SExprContent(&user), &failed)) return true;
    const auto& texts = task.extraFinishTexts;
    // "failed" is used as an index into the texts, which may be fewer than the formulas. Without a
    // text, "missing" stays as the caller set it.
    if (missing && static_cast<size_t>(failed) < texts.size()) *missing = texts[failed];
    return false;
}

bool CGameSystemTask::CanFastTask(const STaskInfo& task, CGameUser& user) const {
    // A price of 0 means that the task can't be bought off. The last check refuses to take
    // diamonds for a task that already passes CanFinishTask.
    return task.fastFinishPrice > 0 && user.data.diamonds >= task.fastFinishPrice && FindHeld(task, user) &&
           !CanFinishTask(task, user);
}

bool CGameSystemTask::CanShowTask(const STaskInfo& task, CGameUser& user) const {
    return FindHeld(task, user) && GameExpr()->GetExprListBool(task.showActions, SExprContent(&user));
}

std::vector<uint32_t> CGameSystemTask::GetCanFinishTask(CGameUser& user) const {
    std::vector<uint32_t> ids;
    const CUserTask* record = FindUserTask(user);
    if (!record) return ids;
    for (const SUserTaskInfo& held : record->slots) {
        // IsInUse must come first, since a free slot has no row to refer to.
        if (held.IsInUse() && CanFinishTask(*held.row, user) && CanFinishTaskEx(*held.row, user)) {
            ids.push_back(held.id);
        }
    }
    return ids;
}

void CGameSystemTask::OnAcceptTask(CGameUser& user, uint32_t taskId) {
    Broadcast(EV_CreAcceptTask, &user, static_cast<int>(taskId));
}

void CGameSystemTask::OnFinishTask(CGameUser& user, uint32_t taskId) {
    Broadcast(EV_CreFinishTask, &user, static_cast<int>(taskId));
}

void CGameSystemTask::OnCancelTask(CGameUser& user, uint32_t taskId) {
    Broadcast(EV_CreCancelTask, &user, static_cast<int>(taskId));
}

void CGameSystemTask::OnFastTask(CGameUser& user, uint32_t taskId) {
    Broadcast(EV_CreFastTask, &user, static_cast<int>(taskId));
}

uint32_t CardTaskOf(uint8_t cardKind) {
    return cardKind == kQuarterCard ? QUARTER_KA_ID : cardKind == kYearCard ? YEAR_KA_ID : YUE_KA_ID;
}
