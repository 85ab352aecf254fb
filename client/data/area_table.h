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

// The areas that the update server names. Whoever shows them owns the table, and fills it with LoadById("+" + text).
class CResTableArea : public CGameResTable<AreaInfo> {
private:
    ERowResult LoadLine(const qo_lib::QoCsvLine& line, AreaInfo& area, bool reload) override;
};
