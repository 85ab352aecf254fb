// The choice of the hero whose equipment will be enchanted.

#include "client/ui/framework/windows.h"
#include "client/ui/item/enchant/enchant_window.h"
#include "client/ui/kit/hero_picker.h"
#include "common/model/creature/npc.h"
#include "common/model/item/equipment.h"
#include "common/model/user/user.h"
#include "common/systems/item/item_system.h"
#include "common/world/game_host.h"

namespace {

class CGameHero : public CHeroPicker {
    // Asks the item system about one slot after the other and stops at the first piece that it
    // accepts, so a single one is enough for the note. A hero without any gets an empty note.
    std::string Note(const CGameNpc& hero) const override {
        for (int slot = 0; slot < CEquipContainer::kSlotCount; ++slot) {
            const CItemInstance* item = hero.Equipment().GetEquip(slot);
            if (ItemSystem_Shared()->CheckEquipAddExp(GetUser(), item)) return LanStringFind("enchant_Label_130");
        }
        return {};
    }
    // Passes no slot, so the default of -1 asks for the hero alone.
    void Choose(CGameNpc& hero) override { ShowEnchant(hero.GetNpcId()); }
};

const RegisterWindow<CGameHero> window(kFuncEnchantHero);

}  // namespace
