// The way to the heroes. Its red dot says that one of them can be equipped.

#include <algorithm>

#include "client/ui/framework/entrances.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/item/equipment.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/item/item_system.h"

namespace {

bool CanSynthesise(CGameUser& user, uint32_t itemId) {
    const CGsItem* items = ItemSystem_Shared();
    ItemCounts materials;
    int gold = 0;
    return items && items->GetSynthesisItem(&user, itemId, 1, materials, gold) &&
           items->CheckItemSynthesis(&user, itemId, 1, materials, gold);
}

bool CanFillASlot(CGameUser& user, CEquipContainer& equipment) {
    equipment.loadCanEquipIndex();
    for (int slot = 0; slot < CEquipContainer::kSlotCount; ++slot) {
        if (equipment.GetEquip(slot)) continue;
        const uint32_t wanted = equipment.GetEquipIndex(slot);
        CItemInstance* item = user.GetBags().GetItemWithIndex(wanted);
        if (item ? equipment.CheckEquip(item, slot, false) : CanSynthesise(user, wanted)) return true;
    }
    return false;
}

bool HeroTip(CGameUser& user) {
    const std::vector<CGameNpc*> heroes = user.GetHeroes().Heroes();
    return std::any_of(heroes.begin(), heroes.end(),
                       [&user](const CGameNpc* hero) { return CanFillASlot(user, hero->Equipment()); });
}

const RegisterEntrance entrance(kFuncHeroes, [](SEntrance& heroes) { heroes.isMarked = HeroTip; });

}  // namespace
