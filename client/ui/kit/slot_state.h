#pragma once

class CGameNpc;
class CGameUser;

// What a hero's equipment slot shows of the piece that it takes now.
enum EEquipState {
    kSlotWorn = 1,
    kSlotReady = 2,      // it is in the bag, and the hero can wear it
    kSlotCanBeMade = 3,  // the player has all that it takes
    kSlotTooEarly = 4,   // it is in the bag, but the hero can't wear it yet
    kSlotLacking = 5,
};

// For one of the player's own heroes. First call loadCanEquipIndex of the hero's equipment, which finds the item for
// each slot.
EEquipState SlotState(CGameUser& user, CGameNpc& hero, int slot);
