#pragma once

#include <string>
#include <vector>

namespace qo_lib {
class QoExpr;
}

// A row of markAttr.csv: the bonuses that a mark opens at higher levels. Each list has one item for every step.
struct SMarkExtraInfo {
    int id = 0;
    std::vector<int> levels;
    std::vector<qo_lib::QoExpr*> attributes;
    std::vector<std::string> openTexts;
    std::vector<std::string> lockedTexts;
    std::string description;
};

const SMarkExtraInfo* ResGetMarkExtra(int id);
