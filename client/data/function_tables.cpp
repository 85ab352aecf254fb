/*
 * Binds the columns of two tables to their fields, and answers lookups from two file-wide pointers
 * that the loading code reaches through the slots.
 */
#include "client/data/function_tables.h"

#include "client/data/table_slots.h"

namespace {

const Column<SOpenFunc> kOpeningColumns[] = {
    {"ID", &SOpenFunc::id},
    {"openfunc", &SOpenFunc::text},
    {"texttype", &SOpenFunc::textType},
    {"lv", &SOpenFunc::level},
};

const Column<SFuncIntro> kIntroColumns[] = {
    {"ID", &SFuncIntro::id},
    {"intro", &SFuncIntro::intro},
};

using CResTableLvTip = CColumnTable<SOpenFunc, kOpeningColumns>;
using CResTableFuncIntro = CColumnTable<SFuncIntro, kIntroColumns>;

std::unique_ptr<CResTableLvTip> g_openings;
std::unique_ptr<CResTableFuncIntro> g_intros;

}  // namespace

// A const at namespace scope is private to its file by default. The extern declaration in
// table_slots.h makes the slots visible to LoadClientTables, so that include must stay.
const STableSlot kOpenFuncTable = SlotOf<g_openings>();
const STableSlot kFuncIntroTable = SlotOf<g_intros>();

const SOpenFunc* ResFindLvOpenFunc(uint32_t id) {
    return FindRow(g_openings, id);
}

const SFuncIntro* ResFindFuncIntro(uint8_t id) {
    return FindRow(g_intros, id);
}

const std::vector<const SFuncIntro*>& ResAllFuncIntro() {
    return AllRows(g_intros);
}
