#pragma once

class CGameNpc;
class CGameUser;

// What a hero's equipment slot shows of the piece that it takes now.
enum EEquipState {
    kSlotWorn = 1,
    kSlotReady = 2,      // it lies in the bag, and he can put it on
    kSlotCanBeMade = 3,  // the player has all that it takes
    kSlotTooEarly = 4,   // it lies in the bag, and he cannot wear it yet
    kSlotLacking = 5,
};

// Of one of the player's own heroes. Call loadCanEquipIndex of his equipment first: it finds what each slot takes.
EEquipState SlotState(CGameUser& user, CGameNpc& hero, int slot);
