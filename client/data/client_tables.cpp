/*
 * Loads and unloads the client's tables from one list, so that both calls cover the same files.
 * Each entry ties a file to its table's slot and says whether its texts are translated.
 */
#include "client/data/client_tables.h"

#include "client/data/table_slots.h"

namespace {

// clang-format off
const STableFile kClientTables[] = {
    {"talent.csv",   kTalentTable,    ETexts::kTranslated},
    {"texiao.csv",   kTeXiaoTable,    ETexts::kNone},
    {"newguide.csv", kGuideTable,     ETexts::kTranslated},
    {"openfunc.csv", kOpenFuncTable,  ETexts::kNone},
    {"funcinto.csv", kFuncIntroTable, ETexts::kTranslated},
};
// clang-format on

}  // namespace

bool LoadClientTables() {
    return LoadTables(kClientTables);
}

void UnloadClientTables() {
    UnloadTables(kClientTables);
}
