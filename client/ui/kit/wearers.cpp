/*
 * Finds the heroes with an empty slot for an item, and shows the result as a panel of heads or a
 * mark on an icon. FindWearers makes a sample of the item, walks the sorted roster and asks
 * HasSlotFor about each hero; one flag chooses between those who could wear it now and those who
 * can't yet. Both displays prefer the first group and turn to the second only when the first is
 * empty.
 */
#include "client/ui/kit/wearers.h"

#include "client/ui/kit/card.h"
#include "client/ui/kit/hero_head.h"
#include "client/ui/kit/roster_order.h"
#include "common/model/creature/npc.h"
#include "common/model/item/equipment.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/item/item_system.h"
#include "common/world/game_host.h"
#include "engine/pictures/sprite.h"

using namespace engine;

namespace {

bool HasSlotFor(CEquipContainer& equipment, CItemInstance& item, bool wearable) {
    // This finds the item that each slot wants, so it must come before GetEquipIndex.
    equipment.loadCanEquipIndex();
    for (int slot = 0; slot < CEquipContainer::kSlotCount; ++slot) {
        if (equipment.GetEquip(slot) || equipment.GetEquipIndex(slot) != item.itemId) continue;
        // A slot with the wrong answer doesn't end the search, since another may want the same
        // item.
        if (equipment.CheckEquip(&item, slot, false) == wearable) return true;
    }
    return false;
}

bool FindWearers(uint32_t itemId, bool wearable, std::vector<int>* heroes) {
    const std::unique_ptr<CItemInstance> item = ItemSystem_Shared() ? ItemSystem_Shared()->CreateItem(itemId) : nullptr;
    // Without a sample item the loop has nothing to walk, and the user isn't touched.
    for (const int index : item ? SortedRoster() : std::vector<int>()) {
        if (!HasSlotFor(GetUser()->GetHeroes().GetHero(index)->Equipment(), *item, wearable)) continue;
        // Without a list the first match settles the answer; with one, the whole roster is
        // searched.
        if (!heroes) return true;
        heroes->push_back(index);
    }
    return heroes && !heroes->empty();
}

}  // namespace

bool isHaveHeroEquip(uint32_t itemId, std::vector<int>* heroes) {
    return FindWearers(itemId, true, heroes);
}

bool isHaveHeroEquip1(uint32_t itemId, std::vector<int>* heroes) {
    return FindWearers(itemId, false, heroes);
}

Ref<Node> HeroCanEquip(uint32_t itemId, float scale) {
    constexpr size_t kMostHeads = 3;
    std::vector<int> heroes;
    // The second search runs only when the first has added nobody, so the list never mixes the two
    // groups.
    if (!isHaveHeroEquip(itemId, &heroes) && !isHaveHeroEquip1(itemId, &heroes)) return nullptr;
    if (heroes.size() > kMostHeads) heroes.resize(kMostHeads);

    const Ref<Node> panel = create<Node>();
    // At scale 1 the card is 120 by 330, and the first head hangs from 320.
    MakeCard(*panel, {100 * scale + 20, 300 * scale + 30});
    float top = panel->Height() - 10;
    for (const int index : heroes) {
        const Ref<CStarLvHead> head = CStarLvHead::CreateHead(*GetUser()->GetHeroes().GetHero(index), false);
        head->HideLevel();
        panel->Add(head, At(10, top).Anchor(kTopLeft).Scale(scale).Z(1));
        // The head reports its unscaled height, so the scale is applied here as well.
        top -= head->Height() * scale + 5;
    }
    return panel;
}

void MarkForWearers(Node& icon, uint32_t itemId) {
    constexpr int kMarkZ = 9;
    constexpr Vec2 kInset{10, 10};
    const char* mark = isHaveHeroEquip(itemId)    ? "decorate_06_z.png"
                       : isHaveHeroEquip1(itemId) ? "decorate_06.png"
                                                  : nullptr;
    if (mark) icon.Put<Sprite>(At(icon.GetSize().At(kTopRight) - kInset).Z(kMarkZ), mark);
}
