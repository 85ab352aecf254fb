#pragma once

#include <string>

#include "common/data/res_table.h"

// A row of nametable.csv. Any row's beginning may meet any row's ending.
struct SNameInfo {
    std::string beginning;
    std::string ending;
};

// The parts of names, for players who want a suggestion and for opponents without a player.
class CRoleNameTable : public CGameResTable<SNameInfo> {
public:
    std::string GetRandomName() const;  // empty without rows

private:
    ERowResult LoadLine(const qo_lib::QoCsvLine& line, SNameInfo& row, bool reload) override;
};
