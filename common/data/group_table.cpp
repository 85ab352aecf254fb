/*
 * Binds the columns of the group table to the fields of SGroupInfo, and offers the loaded table
 * through a slot for the shared loading code and a list of its rows.
 */
#include "common/data/group_table.h"

#include "common/data/shared_tables.h"

namespace {

const Column<SGroupInfo> kColumns[] = {
    {"ID", &SGroupInfo::id},
    {"needHero", &SGroupInfo::heroIds},
    {"name", &SGroupInfo::name},
    {"desc", &SGroupInfo::description},
};

using CResTableGroupInfo = CColumnTable<SGroupInfo, kColumns>;

std::unique_ptr<CResTableGroupInfo> g_groups;

}  // namespace

const STableSlot kGroupTable = SlotOf<g_groups>();

const std::vector<const SGroupInfo*>& ResGetAllGroup() {
    return AllRows(g_groups);
}
