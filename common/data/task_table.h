/*
 * Describes one task row and gives access to the rows, by id or all in file order. The table owns
 * the records and hands them out as const pointers, which are valid until it is unloaded.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace qo_lib {
// Declared only, which is enough for pointers and keeps the header of the expressions out of here.
class QoExpr;
}

// A row of task.csv: a quest, a daily task or an achievement.
struct STaskInfo {
    using Formulas = std::vector<qo_lib::QoExpr*>;

    uint32_t id = 0;
    uint32_t type = 0;
    uint32_t tinyType = 0;
    std::string icon;
    std::string mark;
    std::string name;
    std::string description;

    // These lists hold plain pointers: copying a record shares its expressions, and destroying it
    // doesn't delete them.
    Formulas acceptRequirements;
    Formulas acceptActions;
    Formulas finishRequirements;
    Formulas finishActions;
    std::vector<int> showRewardIcons;
    Formulas showRewardNums;  // one for each icon
    Formulas fixedReward;
    Formulas extraFinishRequirements;
    std::vector<std::string> extraFinishTexts;
    Formulas showActions;

    uint16_t level = 0;
    int targetValue = 0;
    int targetParam1 = 0;
    int targetParam2 = 0;
    uint16_t fastFinishPrice = 0;
    uint8_t once = 0;
    uint8_t resetHour = 0;
    uint16_t dayNum = 0;
    uint16_t acceptMinLevel = 0;
    uint16_t acceptMaxLevel = 0;
    int timeLimit = 0;

    // The goals of the task. The two lists of a pair may have different lengths.
    std::vector<int> subBattleWinIds;
    // Check an index against both lists, since loading compares lengths only for the reward icons
    // and numbers.
    std::vector<int> subBattleWinCounts;
    std::vector<int> equipUpIds;
    std::vector<int> equipUpCounts;
    std::vector<int> petUpIds;
    std::vector<int> petUpCounts;
    std::vector<int> skillUpIds;
    std::vector<int> skillUpCounts;
    uint32_t rechargeDiamond = 0;
    uint32_t costDiamond = 0;
    uint32_t openLottery = 0;
    uint32_t completePvp = 0;
    uint32_t completeLbs = 0;
    uint32_t completeBabel = 0;
    uint32_t useGoldHand = 0;
    uint32_t completeExplore = 0;
    uint32_t sendGarrison = 0;
};

const STaskInfo* ResFindTask(int id);
// If two accepted rows have the same id, their shared record appears twice, with the values of the
// later row.
const std::vector<const STaskInfo*>& ResGetAllTask();
