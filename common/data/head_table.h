#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace qo_lib {
class QoExpr;
}

// A row of headtable.csv: a picture that a player can choose as a portrait.
struct SShowHead {
    int id = 0;  // 1 to 100
    std::vector<qo_lib::QoExpr*> conditions;
    std::vector<std::string> errorTexts;  // for conditions that aren't met; there may be fewer texts than conditions
    std::string path;
};

const SShowHead* ResFindShowHead(uint32_t id);
const std::vector<const SShowHead*>* ResAllShowHead();  // null while the table is not loaded

// The picture for a player's head id: a hero's, otherwise a special head's, otherwise the default one.
std::string HeadFrame(uint32_t headId);
