#pragma once

#include "common/world/events.h"

// What formulas request from the battle screen. In a server's fight the server sends the first three, without a map.

extern qo_lib::QoEventDefine EVENT_SYSC_POSITION;         // CGameCreature*, float x to which it has jumped
extern qo_lib::QoEventDefine EVENT_SYSC_CHANGE_BACK_MAP;  // CMap*, sheet, frame, for how many milliseconds
// Object id, CMap*, float scale, for how many milliseconds, float seconds to grow, float seconds to shrink.
extern qo_lib::QoEventDefine EVENT_SYSC_CHANGE_MODEL_RATE;
// CGameCreature*, bool the layer is added (otherwise removed), shader, its int and its two float parameters.
extern qo_lib::QoEventDefine EVENT_NPC_SHADER;
