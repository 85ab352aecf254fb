// The item system's rules for raising the smithing level of equipment.

#include <algorithm>
#include <climits>
#include <utility>

#include "common/expr/game_expression.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/item/equipment.h"
#include "common/model/user/user.h"
#include "common/script/call_script.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/item/item_system.h"

namespace {

bool CanBeSmithed(const CItemInstance* item) {
    return item && item->equip && item->itemClass->canSmithing;
}

// The experience that leads from that level to the next. The formula reads the level from the item.
int NeedAt(CGameUser* user, CItemInstance& item, uint8_t level) {
    SExprContent context(user);
    context.item = &item;
    // The item carries the borrowed level only while the formula runs. A return between this line
    // and the restoring one would leave the item at the wrong level.
    const uint8_t ownLevel = std::exchange(item.equip->level, level);
    const int need = GameExpr()->GetExprInteger(item.equip->equipClass->needExp, context);
    item.equip->level = ownLevel;
    return std::max(need, 0);
}

// Cuts to the 16 bits of the stored field instead of wrapping: 70000 becomes 65535, not 4464.
uint16_t AsStoredExp(int64_t exp) {
    return static_cast<uint16_t>(std::min<int64_t>(exp, UINT16_MAX));
}

}  // namespace

bool CGsItem::CheckEquipAddExp(CGameUser* user, const CItemInstance* item) const {
    return user && CanBeSmithed(item) && item->equip->level < item->itemClass->itemMaxLevel;
}

bool CGsItem::CheckEquipAddExp(CGameUser* user, uint32_t heroObjId, int slot) const {
    const CGameNpc* hero = user ? user->GetHeroes().FindHero(heroObjId) : nullptr;
    return hero && CheckEquipAddExp(user, hero->Equipment().GetEquip(slot));
}

// For an item that can still rise, exp comes back as what was really used. With 500 given, 20
// stored and one last level that needs 300, 220 are left over, so exp becomes 280.
void CGsItem::AddEquipSmithingExp(CGameUser* user, CItemInstance* item, uint32_t& exp) const {
    if (!CheckEquipAddExp(user, item)) return;
    CItemEquip& equip = *item->equip;

    int64_t left = int64_t{exp} + equip.exp;
    for (; equip.level < item->itemClass->itemMaxLevel; ++equip.level) {
        const int need = NeedAt(user, *item, equip.level);
        if (left < need) {
            equip.exp = AsStoredExp(left);
            return;
        }
        left -= need;
    }
    equip.exp = 0;
    // Stored experience can leave more over than was given now. The minimum then brings exp to 0
    // instead of below it, where an unsigned value would wrap.
    exp -= static_cast<uint32_t>(std::min<int64_t>(left, exp));
}

// Each level given up pays back what it had cost. Taking 100 from an item at level 5 with 30
// stored leaves -70; if level 4 needs 120, the item ends at level 4 with 50.
void CGsItem::subEquipSmithingExp(CGameUser* user, CItemInstance* item, uint32_t exp) const {
    if (!user || !CanBeSmithed(item)) return;
    CItemEquip& equip = *item->equip;
    const CItemBaseClass& itemClass = *item->itemClass;

    int64_t left = int64_t{equip.exp} - exp;
    while (left < 0 && equip.level > itemClass.itemLevel) left += NeedAt(user, *item, --equip.level);
    // Either the debt outlasts the levels above the starting one, or the level lies outside its
    // class's range. Both cases fall back to the starting level with nothing stored.
    if (left < 0 || equip.level < itemClass.itemLevel || equip.level > itemClass.itemMaxLevel) {
        equip.level = itemClass.itemLevel;
        left = 0;
    }
    equip.exp = AsStoredExp(left);
}

bool CGsItem::CheckOneKeySmith(CGameUser* user, CItemInstance* item, int* diamonds, int* exp) const {
    if (!user || !item || !item->equip || item->equip->level >= item->itemClass->itemMaxLevel) return false;

    // Sums the needs of all remaining levels, less what is stored: 40 stored and levels of 100 and
    // 150 give 210.
    int64_t missing = -item->equip->exp;
    for (uint8_t level = item->equip->level; level < item->itemClass->itemMaxLevel; ++level) {
        missing += NeedAt(user, *item, level);
    }
    const int total = std::max(Saturate(missing), 0);

    int price = 0;
    if (!CallScript("GetEnchantDiamond %s", "GetEnchantDiamond", "iii:i", item->itemClass->defaultColor, total,
                    item->equip->equipClass->needDiamond, &price)) {
        return false;
    }
    // The outputs are filled before the diamonds are compared, so a refusal for lack of diamonds
    // still tells the price.
    if (diamonds) *diamonds = price;
    if (exp) *exp = total;
    return user->data.diamonds >= price;
}

bool CGsItem::CheckCanSmith(CGameUser* user, const CItemInstance* item, const ItemCounts& materials, int* gold,
                            uint32_t* exp) const {
    if (!user || !item || !item->equip) return false;

    int64_t fed = 0;
    for (const auto& [itemId, pieces] : materials) {
        const CItemBaseClass* material = GetItemBaseClass(itemId);
        if (!material || pieces < 0 || user->GetBags().GetItemCount(itemId) < pieces) return false;
        fed += int64_t{material->feedExp} * pieces;
        // Testing after each material keeps the running sum within an int, which the cast to exp
        // below relies on.
        if (fed < 0 || fed > INT_MAX) return false;
    }
    // Gold is charged by experience, not by piece: three pieces of 50 at a needGold of 2 feed 150
    // and cost 300.
    const int64_t price = fed * item->equip->equipClass->needGold;
    if (price < 0 || price > INT_MAX) return false;

    if (gold) *gold = static_cast<int>(price);
    if (exp) *exp = static_cast<uint32_t>(fed);
    return user->data.money >= price;
}
