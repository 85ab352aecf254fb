/*
 * Declares handles that load and free the shared tables, so that one list can process them in
 * order without knowing their record types. kTaskTable, for example, is defined beside the task
 * table it controls.
 */
#pragma once

#include "common/data/table_slot.h"

// The tables that only ResourceInit may access.
extern const STableSlot kMapTable, kNpcTable, kEncounterTable, kDropTable;
extern const STableSlot kUserLevelTable, kHeroLevelTable, kVipTable, kRegisterTable, kGoldHandTable, kGrowthTable;
extern const STableSlot kTaskTable, kGroupTable, kMarkTable, kHeadTable, kNotificationTable;
extern const STableSlot kFamilyLevelTable, kFamilyEmblemTable;
extern const STableSlot kCampWarCityTable, kCampWarPostTable, kCampWarSkillTable;
extern const STableSlot kWorldBossTable, kWorldBossRewardTable, kWorldBossDamageTable;
extern const STableSlot kOrvikRewardTable, kPveOrvikRewardTable, kPveOrvikBestRankTable;
