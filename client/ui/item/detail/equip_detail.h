#pragma once

#include <cstdint>

#include "client/ui/kit/slot_state.h"

class CGameNpc;

// The detail of the piece for one of a hero's slots: what it adds, and a button for what can be done next.
// The button closes the window, puts the piece on, or slides out how it is crafted and found.
//
//     ShowEquipDetail(itemId, slot, *hero, state);
//
// It stores the hero's object id, and updates itself when crafting and smithing change something. For heroes of other
// players nothing can be smithed: pass false.
void ShowEquipDetail(uint32_t itemId, int slot, const CGameNpc& hero, EEquipState state, bool isOwn = true);
