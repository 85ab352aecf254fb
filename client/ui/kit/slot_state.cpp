/*
 * Tests a slot from the best case down: a worn piece, then one in the bag, then one that can be
 * made. The bag comes before synthesis, so a piece that is too early for the hero is reported as
 * such even when the player could make another.
 */
#include "client/ui/kit/slot_state.h"

#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/item/equipment.h"
#include "common/model/user/user.h"
#include "common/systems/item/item_system.h"

namespace {

bool CanSynthesise(CGameUser& user, uint32_t itemId) {
    const CGsItem* items = ItemSystem_Shared();
    ItemCounts materials;
    int gold = 0;
    // The first call fills in the materials and the gold that the second one checks.
    return items && items->GetSynthesisItem(&user, itemId, 1, materials, gold) &&
           items->CheckItemSynthesis(&user, itemId, 1, materials, gold);
}

}  // namespace

EEquipState SlotState(CGameUser& user, CGameNpc& hero, int slot) {
    CEquipContainer& equipment = hero.Equipment();
    if (equipment.GetEquip(slot)) return kSlotWorn;
    const uint32_t wanted = equipment.GetEquipIndex(slot);
    if (CItemInstance* item = user.GetBags().GetItemWithIndex(wanted)) {
        return equipment.CheckEquip(item, slot, false) ? kSlotReady : kSlotTooEarly;
    }
    return CanSynthesise(user, wanted) ? kSlotCanBeMade : kSlotLacking;
}
