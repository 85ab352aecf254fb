// The item system's rules for making items of others.

#include <algorithm>
#include <climits>

#include "common/data/npc_table.h"
#include "common/data/script_config.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/item/equipment.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "common/systems/item/item_system.h"

namespace {

constexpr int kBulkExchangeCount = 5;  // this many draws at once have their own price

// The result is false in every case, so a check can note its reason and leave in one statement. A
// null place is for callers that don't ask for the reason.
template <class Error>
bool Refuse(Error* place, Error error) {
    if (place) *place = error;
    return false;
}

int CountOf(const ItemCounts& counts, uint32_t itemId) {
    const auto found = counts.find(itemId);
    return found == counts.end() ? 0 : found->second;
}

// Whether the bag holds the materials beside what is already promised.
bool HoldsAll(const CBag& bag, const ItemCounts& materials, const ItemCounts& promised = {}) {
    return std::all_of(materials.begin(), materials.end(), [&](const auto& material) {
        return bag.GetItemCount(material.first) >= int64_t{material.second} + CountOf(promised, material.first);
    });
}

// Walks down the recipes and books what each takes.
struct SSynthesisPlanner {
    // Books the gold for this recipe, then lets Take find each ingredient, which may come back
    // here for the pieces that the bag lacks. A failure deep down ends the whole plan, but what
    // was booked until then stays in materials and gold, so both are of use only after true.
    bool Plan(uint32_t itemId, int64_t count) {
        const SItemSynthesis* rule = items.GetItemSynthesis(itemId);
        if (!rule || count <= 0 || count > INT_MAX) return false;
        // The path holds the items whose recipes are open at the moment. As each is removed when
        // its recipe is done, two branches may need the same item, while a circle of recipes is
        // refused instead of recursing without end.
        if (std::find(path.begin(), path.end(), itemId) != path.end()) return false;  // it would need itself

        const int64_t total = gold + count * rule->needGold;
        if (total < INT_MIN || total > INT_MAX) return false;
        gold = static_cast<int>(total);

        path.push_back(itemId);
        for (size_t i = 0; i < rule->itemIds.size(); ++i) {
            if (!Take(rule->itemIds[i], count * rule->itemCounts[i])) return false;
        }
        path.pop_back();
        return true;
    }

    // Uses up the bag before it makes anything. With a need of 10, 12 in the bag and 5 already
    // booked, 7 are spare: these are booked, and the other 3 are planned as a synthesis.
    bool Take(uint32_t itemId, int64_t need) {
        const int64_t spare = int64_t{bag.GetItemCount(itemId)} - CountOf(materials, itemId);
        // The bookings made here never exceed the bag, so this can only happen when the caller's
        // map already held more than the bag does.
        if (spare < 0) return false;
        if (const int64_t taken = std::min(need, spare); taken > 0) materials[itemId] += static_cast<int>(taken);
        return need <= spare || Plan(itemId, need - spare);
    }

    const CGsItem& items;
    const CBag& bag;
    // These two belong to the caller and are added to, not reset, so a fresh plan needs an empty
    // map and a gold of 0.
    ItemCounts& materials;
    int& gold;
    std::vector<uint32_t> path;
};

}  // namespace

bool CGsItem::GetSynthesisItem(CGameUser* user, uint32_t itemId, int count, ItemCounts& materials, int& gold) const {
    return user && SSynthesisPlanner{*this, user->GetBags(), materials, gold, {}}.Plan(itemId, count);
}

// Checks a finished plan against the player. The order decides which reason is told when several
// apply: room, then materials, then gold. The error is written only on a refusal with a reason, so
// a caller should set it beforehand.
bool CGsItem::CheckItemSynthesis(CGameUser* user, uint32_t itemId, int count, const ItemCounts& materials, int gold,
                                 ESynthesisError* error) const {
    if (!user) return false;
    if (!user->GetBags().CheckAddItem(itemId, count)) return Refuse(error, kSynthesisLacksRoom);
    if (!HoldsAll(user->GetBags(), materials)) return Refuse(error, kSynthesisLacksMaterial);
    if (user->data.money < gold) return Refuse(error, kSynthesisLacksGold);
    return true;
}

// Here gold is a purse that the call draws on, not the player's money. A purse of 1000 and three
// pieces at 200 leave 400, so that several checks in a row can share one sum.
bool CGsItem::CheckChipSynthesis(CGameUser* user, const SItemSynthesis* rule, int& gold, int count,
                                 ESynthesisError* error) const {
    if (!user || !rule || count <= 0) return false;
    const CBag& bag = user->GetBags();
    // A result that isn't in the item table takes no place in the bag.
    const bool needsRoom = GetItemBaseClass(rule->id) != nullptr;
    if (needsRoom && !bag.CheckAddItem(rule->id, count)) return Refuse(error, kSynthesisLacksRoom);

    const int64_t price = int64_t{count} * rule->needGold;
    if (gold < price) return Refuse(error, kSynthesisLacksGold);
    gold = static_cast<int>(gold - price);
    if (bag.GetItemCount(rule->itemIds[0]) < int64_t{count} * rule->itemCounts[0]) {
        return Refuse(error, kSynthesisLacksMaterial);
    }
    return true;
}

bool CGsItem::CheckChipSynthesis(CGameUser* user, uint32_t chipId, int& gold, int count, ESynthesisError* error) const {
    return CheckChipSynthesis(user, GetChipSynthesis(chipId), gold, count, error);
}

// A target of 0 asks for random draws, which cost diamonds as well as chips. A named target costs
// only chips, but must have the same starting level as the source hero.
bool CGsItem::CheckChangeChip(CGameUser* user, int count, uint32_t npcId, uint32_t targetNpcId,
                              EChangeChipError* error) const {
    const CGameSystemHero* heroes = HeroSystem_Shared();
    const SCallHero* call = heroes ? heroes->FindCallHero(npcId) : nullptr;
    if (!user || !call || count <= 0) return false;

    if (targetNpcId == 0) {
        const int price = count == kBulkExchangeCount ? CGsCfg::RandomFiveDiamond : CGsCfg::RandomOneDiamond;
        if (user->data.diamonds < price) return Refuse(error, kChangeChipLacksDiamonds);
    } else {
        const SNpc* source = ResFindNpc(npcId);
        const SNpc* target = ResFindNpc(targetNpcId);
        const bool alike = source && target && source->defaultStartLevel == target->defaultStartLevel;
        if (!alike) return Refuse(error, kChangeChipUnlikeHeroes);
    }

    // The chips are the soul stones of the source hero, and their number grows with count: five
    // exchanges at 10 each need 50.
    const int64_t chips = int64_t{count} * (targetNpcId == 0 ? CGsCfg::RandomCost : CGsCfg::costchipnum);
    if (user->GetBags().GetItemCount(call->soulId) < chips) return Refuse(error, kChangeChipLacksChips);
    if (error) *error = kChangeChipOk;
    return true;
}

bool CGsItem::GetOneKeyEquip(CGameUser* user, int heroIndex, std::map<int, SKeyEquip>& plan, int* gold,
                             bool* affordable) const {
    CGameNpc* hero = user ? user->GetHeroes().GetHero(heroIndex) : nullptr;
    if (!hero || hero->Equipment().CheckAllEquip()) return false;
    CEquipContainer& equipment = hero->Equipment();
    equipment.loadCanEquipIndex();
    if (affordable) *affordable = true;

    // What earlier slots have claimed. Without it, one ring in the bag would be planned for two
    // slots; with it, the second slot has to try a synthesis.
    ItemCounts promised;
    int total = 0;
    for (int slot = 0; slot < CEquipContainer::kSlotCount; ++slot) {
        const uint32_t itemId = equipment.GetEquipIndex(slot);
        if (!equipment.CheckEquip(CreateItem(itemId).get(), slot, false)) continue;
        if (promised[itemId] < user->GetBags().GetItemCount(itemId)) {
            ++promised[itemId];
            plan[slot] = {static_cast<int>(itemId), SKeyEquip::kFromBag};
            continue;
        }

        // Fresh for each slot, so a plan that fails halfway leaves nothing behind for the next
        // one.
        ItemCounts materials;
        int price = 0;
        if (!GetSynthesisItem(user, itemId, 1, materials, price)) continue;
        if (user->data.money < int64_t{total} + price) {
            // One slot that is too dear doesn't end the search, as a later one may be cheaper or
            // already in the bag.
            if (affordable) *affordable = false;
            continue;
        }
        if (!CheckItemSynthesis(user, itemId, 1, materials, price)) continue;
        // The synthesis was planned against the whole bag, without regard to the claims. If two
        // slots each need 3 of an ore and the bag holds 5, the second is dropped here, since 3 + 3
        // exceeds 5.
        if (!HoldsAll(user->GetBags(), materials, promised)) continue;
        for (const auto& [material, pieces] : materials) promised[material] += pieces;
        plan[slot] = {static_cast<int>(itemId), SKeyEquip::kSynthesised};
        total = WrapAdd(total, price);
    }
    if (gold) *gold = total;
    // True even when no slot could be filled, so the caller has to look at the plan itself.
    return true;
}
