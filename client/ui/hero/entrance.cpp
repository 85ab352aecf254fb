// The entrance to the heroes. Its red dot means that one of them can be equipped.

#include <algorithm>

#include "client/ui/framework/entrances.h"
#include "client/ui/kit/slot_state.h"
#include "common/model/creature/npc.h"
#include "common/model/item/equipment.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"

namespace {

// Slots are judged only after loadCanEquipIndex, the order that the equipment page keeps too. One
// slot that can be filled, or whose piece can be made, is enough.
bool CanFillASlot(CGameUser& user, CGameNpc& hero) {
    hero.Equipment().loadCanEquipIndex();
    for (int slot = 0; slot < CEquipContainer::kSlotCount; ++slot) {
        const EEquipState state = SlotState(user, hero, slot);
        if (state == kSlotReady || state == kSlotCanBeMade) return true;
    }
    return false;
}

// Stops at the first hero that qualifies. Without heroes there is no dot.
bool HeroTip(CGameUser& user) {
    const std::vector<CGameNpc*> heroes = user.GetHeroes().Heroes();
    return std::any_of(heroes.begin(), heroes.end(), [&user](CGameNpc* hero) { return CanFillASlot(user, *hero); });
}

// Exists for its constructor, which registers the function when the program starts.
const RegisterEntrance entrance(kFuncHeroes, [](SEntrance& heroes) { heroes.isMarked = HeroTip; });

}  // namespace
