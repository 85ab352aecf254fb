/*
 * Binds the columns of the talent table to their fields and finds a talent by its ID. The table
 * lives in a pointer private to this file, which the loading code reaches through the slot.
 */
#include "client/data/talent_table.h"

#include "client/data/table_slots.h"

namespace {

const Column<STalentData> kColumns[] = {
    {"ID", &STalentData::id},           {"skillId", &STalentData::skillId},     {"name", &STalentData::name},
    {"showImage", &STalentData::image}, {"typeImage", &STalentData::typeImage}, {"typeStr", &STalentData::typeText},
    {"tip", &STalentData::tip},
};

using CResTableTalent = CColumnTable<STalentData, kColumns>;

std::unique_ptr<CResTableTalent> g_talents;

}  // namespace

const STableSlot kTalentTable = SlotOf<g_talents>();

const STalentData* ResFindTalentData(uint32_t id) {
    return FindRow(g_talents, id);
}
