/*
 * Asks the server for the player's item actions and applies its answers to the bag, the equipment
 * and the windows. Requests go out through Ask, where needed after the rules inherited from
 * CGsItem or a look at the player's own data have agreed. Bag and equipment are written later, in
 * the RC_ handlers that Init binds to command numbers, and events then inform the windows. The set
 * m_newItems runs beside this: gains put an item id in, using the item or ForgetNewItems takes it
 * out, and the bag's entrance is refreshed to match.
 */
#include "client/systems/item_client.h"

#include <utility>

#include "client/core/client_events.h"
#include "client/core/game_client.h"
#include "client/core/requests.h"
#include "client/systems/hero_client.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/prompts.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/item/equipment.h"
#include "common/model/reward.h"
#include "common/model/user/user.h"
#include "common/script/call_script.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/events.h"
#include "common/world/world.h"

QO_DEFINE_CLASS(CGameSysItemClt, CGsItem, 0)

qo_lib::QoEventDefine EVENT_CHANGE_CHIP("EVENT_CHANGE_CHIP", "p");
qo_lib::QoEventDefine CEV_ITEM_USED("ItemUsed", "di");
qo_lib::QoEventDefine CEV_EQUIPPED_FULLY("EquippedFully", "");

namespace {

// A box names its content itself. The script has it, since some change with the season.
constexpr int kFirstBoxType = 198;
// Both ends count as boxes, since RC_UseBack compares with >= and <=: types 198 and 199 qualify,
// 200 does not.
constexpr int kLastBoxType = 199;

// Gives null for a missing hero, for a slot where nothing is found and for an item without equip
// data. A caller that gets an item can therefore use both the hero and item->equip without testing
// them again.
CItemInstance* EquipOf(CGameNpc* hero, int slot) {
    CItemInstance* item = hero ? hero->Equipment().GetEquip(slot) : nullptr;
    return item && item->equip ? item : nullptr;
}

// The event carries a pointer to the caller's list, which may be a temporary as in RC_GetShow. A
// listener that needs the rewards later has to copy them.
void ShowRewards(const std::vector<SReward>& rewards, const char* titleKey) {
    if (!rewards.empty()) Broadcast(CEV_REWARDS, &rewards, titleKey);
}

}  // namespace

CGameSysItemClt* ItemSystem() {
    return FindSystem<CGameSysItemClt>(kItemSystemName);
}

bool CGameSysItemClt::Init(const qo_lib::QoIni& config) {
    // When the base class fails, the start ends here and no handler gets registered.
    if (!CGsItem::Init(config)) return false;
    using Self = CGameSysItemClt;
    using namespace s2c_item;
    static const Command<Self> kCommands[] = {
        {kBagItemAdded, &Self::RC_BagItemAdded, "s2c_item_bagitem_added"},
        {kBagItemUpdate, &Self::RC_BagItemUpdate, "s2c_item_bagitem_update"},
        {kBagItemRemoved, &Self::RC_BagItemRemoved, "s2c_item_bagitem_removed"},
        {kEquipped, &Self::RC_HeroEquiped, "s2c_item_equiped"},
        {kSynthesised, &Self::RC_Synthesis, "s2c_item_synthesis"},
        {kSold, &Self::RC_Sell, "s2c_item_sell"},
        {kSmithed, &Self::RC_Smithing, "s2c_item_smithing"},
        {kSmithedFully, &Self::RC_KeySmithing, "s2c_item_onekey_smithing"},
        {kUsed, &Self::RC_UseBack, "s2c_item_use_back"},
        {kShowGained, &Self::RC_GetShow, "s2c_item_get_show"},
        {kExpItemsUsed, &Self::RC_ExpItem, "s2c_item_exp_item"},
        {kChipsChanged, &Self::RC_ChangeChip, "s2c_item_change_chip"},
        {kEquippedFully, &Self::RC_KeyEquip, "s2c_item_onekey_euqip"},
    };
    RegisterCmd(this, kCommands);
    return true;
}

bool CGameSysItemClt::SendUseItem(uint32_t itemId, int grid, int& count, int heroIndex, int* failed) {
    // The check has to come before the request because it may lower count, and the request must
    // carry the lowered number.
    if (!CheckUseItem(GetUser(), itemId, grid, count, heroIndex, failed)) return false;
    if (!Ask(c2s_item::kUse, SItemUse{itemId, grid, count, heroIndex})) return false;
    // Reached only when the request went out, so a refused or failed one leaves the item marked as
    // new.
    NoteNew(itemId, false);
    return true;
}

bool CGameSysItemClt::SendUseExpItem(uint32_t itemId, const std::map<uint32_t, int>& heroes) {
    if (heroes.empty()) return false;
    SExpItemUse use;
    use.itemId = itemId;
    for (const auto& [npcId, pieces] : heroes) use.heroes.push_back({npcId, pieces});
    // The request is made inside Foresee, and its result decides whether the item loses its mark
    // as new.
    if (!App()->Link().AwaitedReplies().Foresee([&] { return Ask(c2s_item::kUseExpItems, use); })) return false;
    NoteNew(itemId, false);
    return true;
}

bool CGameSysItemClt::SendEquip(uint32_t itemId, int slot, int heroIndex) const {
    CGameNpc* hero = HeroAt(heroIndex);
    CItemInstance* item = hero ? GetUser()->GetBags().GetItemWithIndex(itemId) : nullptr;
    if (!item || !hero->Equipment().CheckEquip(item, slot, true)) return false;
    return Ask(c2s_item::kEquip, itemId, slot, heroIndex);
}

bool CGameSysItemClt::SendKeyEquip(int heroIndex) const {
    return HeroAt(heroIndex) && Ask(c2s_item::kEquipFully, heroIndex);
}

bool CGameSysItemClt::OnItemSynthesis(uint32_t itemId, int count) const {
    ItemCounts materials;
    int gold = 0;
    // This call fills materials and gold, which the next one judges, so the two can't change
    // places.
    if (!GetSynthesisItem(GetUser(), itemId, 1, materials, gold)) return false;
    if (!CheckItemSynthesis(GetUser(), itemId, 1, materials, gold)) return false;
    return Ask(c2s_item::kSynthesise, itemId, count);
}

bool CGameSysItemClt::OnChipSynthesis(uint32_t chipId, int count) const {
    CGameUser* user = GetUser();
    if (!user) return false;
    int gold = user->data.money;
    ESynthesisError error = kSynthesisOk;
    if (!CheckChipSynthesis(user, chipId, gold, count, &error)) {
        // Lack of gold and lack of room have their own texts. Every other refusal gets the one
        // about equipment.
        ShowTip(LanStringFind(error == kSynthesisLacksGold   ? "SYNTHESIS_ERROR_GOLD"
                              : error == kSynthesisLacksRoom ? "SYNTHESIS_ERROR_BAG"
                                                             : "SYNTHESIS_ERROR_EQUIP"));
        return false;
    }
    // The request carries the id of the synthesis entry found for the chip, not chipId itself.
    return Ask(c2s_item::kSynthesiseChips, GetChipSynthesis(chipId)->id, count);
}

bool CGameSysItemClt::SendSellItem(uint32_t objId, int count) const {
    const CItemInstance* item = GetUser() ? GetUser()->GetBags().GetItemWithObjID(objId) : nullptr;
    // With 5 pieces in the stack, a count of 5 passes, while 6 and 0 are refused. A sell value of
    // 0 marks an item that can't be sold.
    if (!item || !item->itemClass || item->itemClass->sellValue == 0 || count < 1 || item->count < count) return false;
    return Ask(c2s_item::kSell, objId, count);
}

bool CGameSysItemClt::SendSellItem(const std::vector<uint32_t>& itemIds) const {
    return Ask(c2s_item::kSellAll, itemIds);
}

bool CGameSysItemClt::OnItemSmithing(const ItemCounts& materials, int slot, int heroIndex) const {
    const CItemInstance* item = EquipOf(HeroAt(heroIndex), slot);
    if (materials.empty() || !item || !CheckCanSmith(GetUser(), item, materials)) return false;
    SItemPiles piles;
    for (const auto& [itemId, pieces] : materials) piles.push_back({itemId, pieces});
    return Ask(c2s_item::kSmith, static_cast<uint8_t>(slot), static_cast<uint8_t>(heroIndex), piles);
}

bool CGameSysItemClt::OnItemKeySmithing(int slot, int heroIndex) const {
    CItemInstance* item = EquipOf(HeroAt(heroIndex), slot);
    if (!item || !CheckOneKeySmith(GetUser(), item)) return false;
    // Slot and hero index are narrowed to one byte each, the same types in which RC_KeySmithing
    // gets them back.
    return Ask(c2s_item::kSmithFully, static_cast<uint8_t>(slot), static_cast<uint8_t>(heroIndex));
}

bool CGameSysItemClt::OnChangeChip(int count, uint32_t npcId, uint32_t targetNpcId, EChangeChipError* error) const {
    if (!CheckChangeChip(GetUser(), count, npcId, targetNpcId, error)) return false;
    return Ask(c2s_item::kChangeChip, count, npcId, targetNpcId);
}

void CGameSysItemClt::ForgetNewItems() {
    m_newItems.clear();
    RefreshEntrance(kFuncBag);
}

void CGameSysItemClt::NoteNew(uint32_t itemId, bool isNew) {
    // Both insert and erase tell whether the set really changed, and only then is the entrance
    // refreshed. Marking the same id twice refreshes it once.
    if (isNew ? m_newItems.insert(itemId).second : m_newItems.erase(itemId) > 0) RefreshEntrance(kFuncBag);
}

void CGameSysItemClt::RC_BagItemAdded(CGameUser& user, int32_t grid, SSentItem item) {
    // The id is read first because the next line moves the copy into the bag, after which
    // item.copy must not be used.
    const uint32_t itemId = item.copy->itemId;
    if (user.GetBags().ReplaceItem(std::move(item.copy), grid, kItemLogNone)) NoteNew(itemId, true);
}

void CGameSysItemClt::RC_BagItemUpdate(CGameUser& user, int32_t grid, SSentItem item) {
    CBagMgr& bag = user.GetBags();
    const CItemInstance* present = bag.GetItemWithGrid(grid);
    // Only a growing stack is news: going from 3 to 5 pieces marks the item, going from 5 to 3
    // does not. The comparison must precede ReplaceItem, which changes the grid and takes the copy
    // away.
    if (present && item.copy->count > present->count) NoteNew(item.copy->itemId, true);
    bag.ReplaceItem(std::move(item.copy), grid, kItemLogNone);
}

void CGameSysItemClt::RC_BagItemRemoved(CGameUser& user, int32_t grid) {
    user.GetBags().RemoveItem(grid, kItemLogNone);
}

void CGameSysItemClt::RC_HeroEquiped(uint8_t slot, uint8_t heroIndex, SSentItem item) {
    CGameNpc* hero = HeroAt(heroIndex);
    // The hero's values are computed anew only if setEquip reports success.
    if (hero && hero->Equipment().setEquip(std::move(item.copy), slot, false)) hero->data.Recompute();
}

void CGameSysItemClt::RC_Synthesis(uint8_t kind, uint32_t recipe) {
    // The event reverses the handler's order: the recipe comes first, then the kind widened to
    // int.
    Broadcast(EVENT_ITEM_SYNTHESIS, recipe, int{kind});
}

void CGameSysItemClt::RC_Sell() {
    Broadcast(EVENT_ITEM_SELL);
}

void CGameSysItemClt::RC_Smithing(const SSmithing& smithing) {
    CGameNpc* hero = HeroAt(smithing.heroIndex);
    CItemInstance* item = EquipOf(hero, smithing.slot);
    if (!item) return OnEquipSmithing(nullptr, smithing.slot, 0);  // ends the window's wait

    // Must be taken before the change overwrites the old level. From level 4 to 5 the change goes
    // through Alter; if the level stays at 4 and only exp grows, it is written straight into the
    // item.
    const bool rose = smithing.level > item->equip->level;
    const auto change = [&smithing](CItemInstance& piece) {
        piece.equip->level = smithing.level;
        piece.equip->exp = smithing.exp;
    };
    if (rose) {
        hero->Equipment().Alter(smithing.slot, change);
    } else {
        change(*item);
    }
    // Stored before the windows are told, so that they find the new points when they redraw.
    hero->Equipment().enchantPoints = smithing.enchantPoints;
    OnEquipSmithing(hero, smithing.slot, rose);
}

void CGameSysItemClt::RC_KeySmithing(uint8_t slot, uint8_t heroIndex, uint32_t enchantPoints) {
    CGameNpc* hero = HeroAt(heroIndex);
    CItemInstance* item = EquipOf(hero, slot);
    // The item class is needed as well, because the new level is read from it below. The null hero
    // tells the window that nothing was smithed.
    if (!item || !item->itemClass) return OnEquipSmithing(nullptr, slot, 0);

    // The message brings no level or exp. Full smithing means the highest level of the item's
    // class with exp at 0, so the client sets both itself.
    hero->Equipment().Alter(slot, [](CItemInstance& piece) {
        piece.equip->exp = 0;
        piece.equip->level = piece.itemClass->itemMaxLevel;
    });
    hero->Equipment().enchantPoints = enchantPoints;
    OnEquipSmithing(hero, slot, 1);
}

void CGameSysItemClt::RC_UseBack(uint32_t itemId, int32_t count) {
    const CItemBaseClass* itemClass = GetItemBaseClass(itemId);
    if (itemClass && itemClass->type >= kFirstBoxType && itemClass->type <= kLastBoxType) {
        const char* items = nullptr;
        const char* counts = nullptr;
        // The script takes the item id and returns two strings, one of items and one of counts. If
        // it fails or leaves one out, just the reward window is skipped; the event at the end is
        // raised all the same.
        if (CallScript("Explore::GetPresentStr script error: %s", "GetPresentStr", "i:ss", itemId, &items, &counts) &&
            items && counts) {
            ShowRewards(PairRewards(items, counts, count), "UI_PRESENT_GET");
        }
    }
    Broadcast(CEV_ITEM_USED, itemId, count);
}

void CGameSysItemClt::RC_GetShow(const std::string& items, const std::string& counts) {
    ShowRewards(PairRewards(items, counts), "UI_ITEM_GET_SHOW");
}

void CGameSysItemClt::RC_ExpItem(CGameUser& user) {
    OnUseExpItem(&user);
}

void CGameSysItemClt::RC_ChangeChip(const SChangedChips& changed) {
    // The pointer leads to the handler's own argument, so listeners must not keep it.
    Broadcast(EVENT_CHANGE_CHIP, &changed);
}

void CGameSysItemClt::RC_KeyEquip() {
    Broadcast(CEV_EQUIPPED_FULLY);
}
