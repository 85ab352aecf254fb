#pragma once

#include <cstdint>

#include "client/ui/hero/slot_state.h"

class CGameNpc;

// The detail of the piece that one of a hero's slots takes: what it adds, and a button for what can be done about it.
// That closes it, puts the piece on, or slides out how it is made and found.
//
//     ShowEquipDetail(itemId, slot, *hero, state);
//
// It keeps the hero's object id, and follows what synthesis and smithing change by itself. For a hero who is none of
// the player's, nothing can be smithed: pass false.
void ShowEquipDetail(uint32_t itemId, int slot, const CGameNpc& hero, EEquipState state, bool isOwn = true);
