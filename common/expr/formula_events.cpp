/*
 * Defines the events that formulas send; each format string has one letter per argument listed in
 * the header.
 */
#include "common/expr/formula_events.h"

qo_lib::QoEventDefine EVENT_SYSC_POSITION("EVENT_SYSC_POSITION", "pf");
qo_lib::QoEventDefine EVENT_SYSC_CHANGE_BACK_MAP("EVENT_SYSC_CHANGE_BACK_MAP", "pssd");
qo_lib::QoEventDefine EVENT_SYSC_CHANGE_MODEL_RATE("EVENT_SYSC_CHANGE_MODEL_RATE", "dpfdff");
qo_lib::QoEventDefine EVENT_NPC_SHADER("EVENT_NPC_SHADER", "pbiiff");
