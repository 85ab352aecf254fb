/*
 * Loads the family level and emblem tables and looks up their rows. Rows need no checks beyond
 * reading the columns, so both tables are CColumnTable aliases and have no LoadLine here.
 */
#include "common/data/family_tables.h"

#include "common/data/shared_tables.h"

namespace {

// The level comes from the "ID" column. The last three members are narrower than int, so a worship
// count above 255 is reported by Shorten and cut.
const Column<SFamilyUpLevelInfo> kLevelColumns[] = {
    {"ID", &SFamilyUpLevelInfo::level},
    {"needExp", &SFamilyUpLevelInfo::needExp},
    {"maxmember", &SFamilyUpLevelInfo::maxMembers},
    {"perexp", &SFamilyUpLevelInfo::perExp},
    {"worship", &SFamilyUpLevelInfo::worshipCount},
};

const Column<SFamilyEmblemInfo> kEmblemColumns[] = {
    {"ID", &SFamilyEmblemInfo::id},
    {"emblem", &SFamilyEmblemInfo::picture},
};

using CResTableFamilyUpLevelInfo = CColumnTable<SFamilyUpLevelInfo, kLevelColumns>;
using CResTableFamilyEmblemInfo = CColumnTable<SFamilyEmblemInfo, kEmblemColumns>;

std::unique_ptr<CResTableFamilyUpLevelInfo> g_levels;
std::unique_ptr<CResTableFamilyEmblemInfo> g_emblems;

}  // namespace

const STableSlot kFamilyLevelTable = SlotOf<g_levels>();
const STableSlot kFamilyEmblemTable = SlotOf<g_emblems>();

const SFamilyUpLevelInfo* ResFindFamilyUpLevelInfo(uint32_t level) {
    return FindRow(g_levels, level);
}

const SFamilyEmblemInfo* ResFindFamilyEmblemInfo(uint32_t id) {
    return FindRow(g_emblems, id);
}
