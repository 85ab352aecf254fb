/*
 * Finds effects by their ID and has the engine drop an effect's armature file, whose path comes
 * from the row's name. The row stays in the table, so the same ID can still be found afterwards.
 */
#include "client/data/texiao_table.h"

#include "client/data/file_names.h"
#include "client/data/table_slots.h"
#include "engine/figures/armature.h"

namespace {

const Column<STeXiao> kColumns[] = {
    {"ID", &STeXiao::id},
    {"name", &STeXiao::name},
    {"action", &STeXiao::action},
};

using CResTableTeXiao = CColumnTable<STeXiao, kColumns>;

std::unique_ptr<CResTableTeXiao> g_effects;

}  // namespace

const STableSlot kTeXiaoTable = SlotOf<g_effects>();

const STeXiao* ResFindTeXiao(uint32_t id) {
    return FindRow(g_effects, id);
}

bool ReMoveTeXiao(uint32_t id) {
    const STeXiao* effect = ResFindTeXiao(id);
    if (effect) engine::UnloadArmatureFile(GetTeXiaoName(effect->name));
    return effect != nullptr;
}
