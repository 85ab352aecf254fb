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

ERowResult CUIPullTable::LoadLine(const qo_lib::QoCsvLine& line, SPullTable& row, bool) {
    ReadColumns(line, kColumns, row);
    return kRowAccepted;
}
