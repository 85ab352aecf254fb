#pragma once

#include "common/data/table_slot.h"

// What the files of the client's tables show to LoadClientTables, and to nobody else.
extern const STableSlot kTalentTable, kTeXiaoTable, kGuideTable, kOpenFuncTable, kFuncIntroTable;
