#pragma once

#include <cstdint>
#include <string>

#include "common/data/res_table.h"

// A range of game servers under one name.
struct AreaInfo {
    uint16_t id = 0;
    std::string name;
    uint16_t firstServer = 0;
    uint16_t lastServer = 0;
};

// The groups of servers, which come from the list server as a text: LoadAreaInfo makes the table of it.
class CResTableArea : public CGameResTable<AreaInfo> {
    ERowResult LoadLine(const qo_lib::QoCsvLine& line, AreaInfo& area, bool reload) override;
};
