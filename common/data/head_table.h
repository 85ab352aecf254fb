#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace qo_lib {
class QoExpr;
}

// A row of headtable.csv: a picture that a player can choose as his head.
struct SShowHead {
    int id = 0;  // 1 to 100
    std::vector<qo_lib::QoExpr*> conditions;
    std::vector<std::string> errorTexts;  // for the conditions that are not met; there may be fewer
    std::string path;
};

const SShowHead* ResFindShowHead(uint32_t id);
const std::vector<const SShowHead*>* ResAllShowHead();  // null while the table is not loaded
