/*
 * Holds what each level of the player and of a hero needs, in two separate tables with the same
 * structure. The level is the key, so a lookup by level is a lookup by ID.
 */
#include "common/data/level_tables.h"

#include "common/data/shared_tables.h"

namespace {

// The column ID fills the field and is also the key of the row. LoadRows skips an ID of 0, so
// level 0 can't have a row.
const Column<SUserUpLevelInfo> kUserColumns[] = {
    {"ID", &SUserUpLevelInfo::level},
    {"needExp", &SUserUpLevelInfo::needExp},
    {"rewardBp", &SUserUpLevelInfo::rewardBp},
};

const Column<SHeroUpLevelInfo> kHeroColumns[] = {
    {"ID", &SHeroUpLevelInfo::level},
    {"needExp", &SHeroUpLevelInfo::needExp},
};

using CResTableUserUpLevelInfo = CColumnTable<SUserUpLevelInfo, kUserColumns>;
using CResTableHeroUpLevelInfo = CColumnTable<SHeroUpLevelInfo, kHeroColumns>;

std::unique_ptr<CResTableUserUpLevelInfo> g_userLevels;
std::unique_ptr<CResTableHeroUpLevelInfo> g_heroLevels;

}  // namespace

const STableSlot kUserLevelTable = SlotOf<g_userLevels>();
const STableSlot kHeroLevelTable = SlotOf<g_heroLevels>();

const SUserUpLevelInfo* ResFindUserUpLevelInfo(uint32_t level) {
    return FindRow(g_userLevels, level);
}

const SHeroUpLevelInfo* ResFindHeroUpLevelInfo(uint32_t level) {
    return FindRow(g_heroLevels, level);
}
