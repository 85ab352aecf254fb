#pragma once

#include <cstdint>
#include <string>

#include "common/data/res_table.h"

// A row of "pulldown.csv" or "activityBtn.csv": a button that opens a window.
struct SPullTable {
    static constexpr int kInRow = 1;  // of the activity list; every other type stands in its column

    uint8_t id = 0;  // the window's
    std::string image;
    int type = 0;
};

class CUIPullTable : public CGameResTable<SPullTable> {
public:
    bool Load(const char* file);

private:
    ERowResult LoadLine(const qo_lib::QoCsvLine& line, SPullTable& row, bool reload) override;
    bool IsOptional(const std::string& column) const override;
};
