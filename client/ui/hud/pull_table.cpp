/*
 * Fills button rows from a CSV file by matching its headings to the fields of SPullTable.
 */
#include "client/ui/hud/pull_table.h"

#include "common/data/language.h"

namespace {

const Column<SPullTable> kColumns[] = {
    {"ID", &SPullTable::id},
    {"imagepath", &SPullTable::image},
    {"type", &SPullTable::type},
};

}  // namespace

bool CUIPullTable::Load(const char* file) {
    return LoadTableFile(*this, file, ETexts::kNone, FormatText("UI loadfile is not find %s", file).c_str());
}

// The menu has one list only.
bool CUIPullTable::IsOptional(const std::string& column) const {
    // Goes by the file's name, so "type" may be missing from "pulldown.csv" but not from
    // "activityBtn.csv".
    return column == "type" && GetFileName().find("pulldown") != std::string::npos;
}

ERowResult CUIPullTable::LoadLine(const qo_lib::QoCsvLine& line, SPullTable& row, bool) {
    ReadColumns(line, kColumns, row);
    return kRowAccepted;
}
