/*
 * Reads the task rows into a table private to this file. The startup list loads and frees it
 * through its slot, and other code reaches the records through the two functions at the end. Each
 * row is filled from the column list, then completed and checked. While no table is loaded, a
 * search gives null and the list of all tasks is empty.
 */
#include "common/data/task_table.h"

#include "common/data/shared_tables.h"

using qo_lib::QoCsvLine;

namespace {

// The names are those in the file and may differ from the members, as "lev" does from level.
// resetHour is absent because LoadLine changes the number before storing it.
const Column<STaskInfo> kColumns[] = {
    {"ID", &STaskInfo::id},
    {"type", &STaskInfo::type},
    {"tinyType", &STaskInfo::tinyType},
    {"icon", &STaskInfo::icon},
    {"mark", &STaskInfo::mark},
    {"name", &STaskInfo::name},
    {"desc", &STaskInfo::description},
    {"expAcceptReq", &STaskInfo::acceptRequirements},
    {"expAcceptExe", &STaskInfo::acceptActions},
    {"expFinishReq", &STaskInfo::finishRequirements},
    {"expFinishExe", &STaskInfo::finishActions},
    {"showRewardIcon", &STaskInfo::showRewardIcons},
    {"showRewardNum", &STaskInfo::showRewardNums},
    {"expFixReward", &STaskInfo::fixedReward},
    {"expFinishReqEx", &STaskInfo::extraFinishRequirements},
    {"strFinishReqEx", &STaskInfo::extraFinishTexts},
    {"expShowExe", &STaskInfo::showActions},
    {"lev", &STaskInfo::level},
    {"targetValue", &STaskInfo::targetValue},
    {"targetPara1", &STaskInfo::targetParam1},
    {"targetPara2", &STaskInfo::targetParam2},
    {"fastFinish", &STaskInfo::fastFinishPrice},
    {"once", &STaskInfo::once},
    {"day_num", &STaskInfo::dayNum},
    {"accept_min_lev", &STaskInfo::acceptMinLevel},
    {"accept_max_lev", &STaskInfo::acceptMaxLevel},
    {"time_limit", &STaskInfo::timeLimit},
    {"subBattleWinId", &STaskInfo::subBattleWinIds},
    {"subBattleWinNum", &STaskInfo::subBattleWinCounts},
    {"equipUpId", &STaskInfo::equipUpIds},
    {"equipUpNum", &STaskInfo::equipUpCounts},
    {"petUpId", &STaskInfo::petUpIds},
    {"petUpNum", &STaskInfo::petUpCounts},
    {"skillUpId", &STaskInfo::skillUpIds},
    {"skillUpNum", &STaskInfo::skillUpCounts},
    {"rechargeDiamond", &STaskInfo::rechargeDiamond},
    {"costDiamond", &STaskInfo::costDiamond},
    {"openLottery", &STaskInfo::openLottery},
    {"completePVP", &STaskInfo::completePvp},
    {"completeLBS", &STaskInfo::completeLbs},
    {"completeBabel", &STaskInfo::completeBabel},
    {"useGoldHand", &STaskInfo::useGoldHand},
    {"completeExplore", &STaskInfo::completeExplore},
    {"sendGarrison", &STaskInfo::sendGarrison},
};

class CGameResTableTask : public CGameResTable<STaskInfo> {
    ERowResult LoadLine(const QoCsvLine& line, STaskInfo& task, bool) override {
        ReadColumns(line, kColumns, task);
        // Wraps the hour into one day: 24 becomes 0 and 29 becomes 5.
        task.resetHour = static_cast<uint8_t>(line["resetHour"].Int() % 24);
        // Lets readers use one index for both lists. Two empty lists pass; three icons with two
        // numbers reject the row. ReadColumns must run first, as it fills both lists and the id
        // for the message.
        if (task.showRewardNums.size() == task.showRewardIcons.size()) return kRowAccepted;
        return RejectRow("task.csv load error !!! showRewardNum.size != showRewardIcon.size where id = %u", task.id);
    }
};

std::unique_ptr<CGameResTableTask> g_tasks;

}  // namespace

// A const at namespace scope is private to its file unless declared extern before, which the
// included shared_tables.h does.
const STableSlot kTaskTable = SlotOf<g_tasks>();

// Id 0 finds nothing, since rows with that id are stored under their text.
const STaskInfo* ResFindTask(int id) {
    return FindRow(g_tasks, static_cast<uint32_t>(id));
}

// The list belongs to the table, so the reference must not be kept after unloading.
const std::vector<const STaskInfo*>& ResGetAllTask() {
    return AllRows(g_tasks);
}
