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
const std::vector<const SShowHead*>* ResAllShowHead();

// The picture of a player's head id: a hero's, else a special head's, else the one that is always there.
std::string HeadFrame(uint32_t headId);  // null while the table is not loaded
