/*
 * Answers what an item is good for: which heroes wear it and which items are made from it. Each
 * answer comes from the item's own row if that lists something; only an empty list starts a search
 * through the heroes' advances or the recipes.
 */
#include "common/systems/item/item_uses.h"

#include <algorithm>
#include <optional>

#include "common/data/npc_table.h"
#include "common/systems/hero/hero_system.h"
#include "common/systems/item/item_system.h"

namespace {

template <class List>
bool Holds(const List& list, uint32_t itemId) {
    return std::find(list.begin(), list.end(), itemId) != list.end();
}

// Walks the hero's chain of advances from the default one, each step raising the colour level by
// one. With a default level of 1, an item first taken by the third step gives 3. The bound on the
// level also ends the walk if the chain loops.
std::optional<int> FirstColorLevel(const CGameSystemHero& heroes, const SNpc& npc, uint32_t itemId) {
    int colorLevel = npc.defaultColorLevel;
    const SHeroAdvanced* step = heroes.FindHeroAdvanced(npc.defaultAdvancedId);
    for (; step && colorLevel <= UINT8_MAX; step = heroes.FindHeroAdvanced(step->nextId), ++colorLevel) {
        if (Holds(step->equipIds, itemId)) return colorLevel;
    }
    return std::nullopt;
}

}  // namespace

std::vector<SWearer> WearersOf(const CItemBaseClass& item) {
    std::vector<SWearer> wearers;
    for (size_t i = 0; i < item.equipHeroIds.size(); ++i) {
        wearers.push_back({item.equipHeroIds[i], item.heroColorLevels[i]});
    }
    const CGameSystemHero* heroes = HeroSystem_Shared();
    if (!wearers.empty() || !heroes || item.useType != CItemBaseClass::kUseEquip) return wearers;
    for (const SCallHero* call : heroes->AllCallHeroes()) {
        const SNpc* npc = ResFindNpc(static_cast<int>(call->id));
        const std::optional<int> level = npc ? FirstColorLevel(*heroes, *npc, item.id) : std::nullopt;
        if (level) wearers.push_back({static_cast<int>(call->id), *level});
    }
    return wearers;
}

std::vector<int> ProductsOf(const CItemBaseClass& item) {
    std::vector<int> products = item.synthesisEquips;
    if (!products.empty() || !ItemSystem_Shared()) return products;
    // A recipe that lists the item in several places still adds its product once.
    for (const SItemSynthesis* recipe : ItemSystem_Shared()->AllSyntheses()) {
        if (Holds(recipe->itemIds, item.id)) products.push_back(static_cast<int>(recipe->id));
    }
    return products;
}
