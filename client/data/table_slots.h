#pragma once

#include "common/data/table_slot.h"

// The client's tables, which only LoadClientTables may access.
extern const STableSlot kTalentTable, kTeXiaoTable, kGuideTable, kOpenFuncTable, kFuncIntroTable;
