#include "client/systems/item_client.h"

#include <algorithm>

#include "client/core/client_events.h"
#include "client/core/game_client.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/prompts.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/item/equipment.h"
#include "common/model/reward.h"
#include "common/model/user/user.h"
#include "common/protocol/item.h"
#include "common/script/call_script.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/events.h"
#include "common/world/world.h"

using qo_lib::QoPacket;

QO_DEFINE_CLASS(CGameSysItemClt, CGsItem, 0)

qo_lib::QoEventDefine EVENT_CHANGE_CHIP("EVENT_CHANGE_CHIP", "p");
qo_lib::QoEventDefine CEV_ITEM_USED("ItemUsed", "di");
qo_lib::QoEventDefine CEV_EQUIPPED_FULLY("EquippedFully", "");

namespace {

// A box names its content itself. The script has it, since some change with the season.
constexpr int kFirstBoxType = 198;
constexpr int kLastBoxType = 199;

CGameNpc* HeroAt(int index) {
    return GetUser() ? GetUser()->GetHeroes().GetHero(index) : nullptr;
}

CItemInstance* EquipOf(CGameNpc* hero, int slot) {
    CItemInstance* item = hero ? hero->Equipment().GetEquip(slot) : nullptr;
    return item && item->equip ? item : nullptr;
}

void ShowRewards(const std::vector<SReward>& rewards, const char* titleKey) {
    if (!rewards.empty()) Broadcast(CEV_REWARDS, &rewards, titleKey);
}

}  // namespace

CGameSysItemClt* ItemSystem() {
    return FindSystem<CGameSysItemClt>(kItemSystemName);
}

bool CGameSysItemClt::Init(const qo_lib::QoIni& config) {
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
    if (!CheckUseItem(GetUser(), itemId, grid, count, heroIndex, failed)) return false;
    const SItemUse use{itemId, grid, count, heroIndex};
    if (!App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_item::kUse), use))) return false;
    NoteNew(itemId, false);
    return true;
}

bool CGameSysItemClt::SendUseExpItem(uint32_t itemId, const std::map<uint32_t, int>& heroes) {
    if (heroes.empty() || !GetUser()) return false;
    SExpItemUse use;
    use.itemId = itemId;
    for (const auto& [npcId, pieces] : heroes) use.heroes.push_back({npcId, pieces});
    if (!App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_item::kUseExpItems), use))) return false;
    NoteNew(itemId, false);
    return true;
}

bool CGameSysItemClt::SendEquip(uint32_t itemId, int slot, int heroIndex) const {
    CGameNpc* hero = HeroAt(heroIndex);
    CItemInstance* item = hero ? GetUser()->GetBags().GetItemWithIndex(itemId) : nullptr;
    if (!item || !hero->Equipment().CheckEquip(item, slot, true)) return false;
    return App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_item::kEquip), itemId, slot, heroIndex),
                             s2c_item::kEquipped);
}

bool CGameSysItemClt::SendKeyEquip(int heroIndex) const {
    return HeroAt(heroIndex) &&
           App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_item::kEquipFully), heroIndex),
                             s2c_item::kEquippedFully);
}

bool CGameSysItemClt::OnItemSynthesis(uint32_t itemId, int count) const {
    ItemCounts materials;
    int gold = 0;
    if (!GetSynthesisItem(GetUser(), itemId, 1, materials, gold)) return false;
    if (!CheckItemSynthesis(GetUser(), itemId, 1, materials, gold)) return false;
    return App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_item::kSynthesise), itemId, count),
                             s2c_item::kSynthesised, ERefusal::kByMessage);
}

bool CGameSysItemClt::OnChipSynthesis(uint32_t chipId, int count) const {
    CGameUser* user = GetUser();
    if (!user) return false;
    int gold = user->data.money;
    ESynthesisError error = kSynthesisOk;
    if (!CheckChipSynthesis(user, chipId, gold, count, &error)) {
        ShowTip(LanStringFind(error == kSynthesisLacksGold   ? "SYNTHESIS_ERROR_GOLD"
                              : error == kSynthesisLacksRoom ? "SYNTHESIS_ERROR_BAG"
                                                             : "SYNTHESIS_ERROR_EQUIP"));
        return false;
    }
    const uint32_t recipe = GetChipSynthesis(chipId)->id;
    return App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_item::kSynthesise), recipe, count));
}

bool CGameSysItemClt::SendSellItem(uint32_t objId, int count) const {
    const CItemInstance* item = GetUser() ? GetUser()->GetBags().GetItemWithObjID(objId) : nullptr;
    if (!item || !item->itemClass || item->itemClass->sellValue == 0 || count < 1 || item->count < count) return false;
    return App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_item::kSell), objId, count));
}

bool CGameSysItemClt::SendSellItem(const std::vector<uint32_t>& itemIds) const {
    return App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_item::kSellAll), SIdList{itemIds}));
}

bool CGameSysItemClt::OnItemSmithing(const ItemCounts& materials, int slot, int heroIndex) const {
    const CItemInstance* item = EquipOf(HeroAt(heroIndex), slot);
    if (materials.empty() || !item || !CheckCanSmith(GetUser(), item, materials)) return false;
    SItemPiles piles;
    for (const auto& [itemId, pieces] : materials) piles.entries.push_back({itemId, pieces});
    return App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_item::kSmith), static_cast<uint8_t>(slot),
                                         static_cast<uint8_t>(heroIndex), piles));
}

bool CGameSysItemClt::OnItemKeySmithing(int slot, int heroIndex) const {
    CItemInstance* item = EquipOf(HeroAt(heroIndex), slot);
    if (!item || !CheckOneKeySmith(GetUser(), item)) return false;
    return App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_item::kSmithFully), static_cast<uint8_t>(slot),
                                         static_cast<uint8_t>(heroIndex)));
}

bool CGameSysItemClt::OnChangeChip(int count, uint32_t npcId, uint32_t targetNpcId, EChangeChipError* error) const {
    if (!CheckChangeChip(GetUser(), count, npcId, targetNpcId, error)) return false;
    return App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), c2s_item::kChangeChip), count, npcId, targetNpcId));
}

void CGameSysItemClt::ForgetNewItems() {
    m_newItems.clear();
    RefreshEntrance(kFuncBag);
}

void CGameSysItemClt::NoteNew(uint32_t itemId, bool isNew) {
    if (isNew ? m_newItems.insert(itemId).second : m_newItems.erase(itemId) > 0) RefreshEntrance(kFuncBag);
}

int CGameSysItemClt::RC_BagItemAdded(QoPacket& in) {
    int32_t grid = 0;
    in.ReadInt(grid);
    std::unique_ptr<CItemInstance> item = CreateItemFromMemPacket(in);
    if (!item || !GetUser()) return kUnreadable;
    const uint32_t itemId = item->itemId;
    if (GetUser()->GetBags().ReplaceItem(std::move(item), grid, kItemLogNone)) NoteNew(itemId, true);
    return kHandled;
}

int CGameSysItemClt::RC_BagItemUpdate(QoPacket& in) {
    int32_t grid = 0;
    in.ReadInt(grid);
    std::unique_ptr<CItemInstance> item = CreateItemFromMemPacket(in);
    if (!item || !GetUser()) return kUnreadable;
    CBagMgr& bag = GetUser()->GetBags();
    const CItemInstance* present = bag.GetItemWithGrid(grid);
    if (present && item->count > present->count) NoteNew(item->itemId, true);
    bag.ReplaceItem(std::move(item), grid, kItemLogNone);
    return kHandled;
}

int CGameSysItemClt::RC_BagItemRemoved(QoPacket& in) {
    int32_t grid = 0;
    if (!in.ReadInt(grid) || !GetUser()) return kUnreadable;
    GetUser()->GetBags().RemoveItem(grid, kItemLogNone);
    return kHandled;
}

int CGameSysItemClt::RC_HeroEquiped(QoPacket& in) {
    uint8_t slot = 0;
    uint8_t heroIndex = 0;
    in << slot << heroIndex;
    std::unique_ptr<CItemInstance> item = CreateItemFromMemPacket(in);
    if (!item) {
        qo_lib::qoLog().Error("[Rc_HeroEquiped] pPacket->IsError");
        return kUnreadable;
    }
    CGameNpc* hero = HeroAt(heroIndex);
    if (hero && hero->Equipment().setEquip(std::move(item), slot, false)) hero->data.Recompute();
    return kHandled;
}

int CGameSysItemClt::RC_Synthesis(QoPacket& in) {
    uint8_t kind = 0;
    uint32_t recipe = 0;
    if ((in << kind << recipe).IsError()) return kUnreadable;
    Broadcast(EVENT_ITEM_SYNTHESIS, recipe, int{kind});
    return kHandled;
}

int CGameSysItemClt::RC_Sell(QoPacket&) {
    Broadcast(EVENT_ITEM_SELL);
    return kHandled;
}

int CGameSysItemClt::RC_Smithing(QoPacket& in) {
    SSmithing answer;
    if (!answer.Serialize(in)) return kUnreadable;
    CGameNpc* hero = HeroAt(answer.heroIndex);
    CItemInstance* item = EquipOf(hero, answer.slot);
    if (!item) {
        OnEquipSmithing(nullptr, answer.slot, 0);  // ends the window's wait
        return kHandled;
    }

    const bool rose = answer.level > item->equip->level;
    const auto change = [&answer](CItemInstance& piece) {
        piece.equip->level = answer.level;
        piece.equip->exp = answer.exp;
    };
    if (rose) {
        hero->Equipment().Alter(answer.slot, change);
    } else {
        change(*item);
    }
    hero->Equipment().enchantPoints = answer.enchantPoints;
    OnEquipSmithing(hero, answer.slot, rose);
    return kHandled;
}

int CGameSysItemClt::RC_KeySmithing(QoPacket& in) {
    uint8_t slot = 0;
    uint8_t heroIndex = 0;
    uint32_t enchantPoints = 0;
    if ((in << slot << heroIndex << enchantPoints).IsError()) return kUnreadable;
    CGameNpc* hero = HeroAt(heroIndex);
    CItemInstance* item = EquipOf(hero, slot);
    if (!item || !item->itemClass) {
        OnEquipSmithing(nullptr, slot, 0);
        return kHandled;
    }
    hero->Equipment().Alter(slot, [](CItemInstance& piece) {
        piece.equip->exp = 0;
        piece.equip->level = piece.itemClass->itemMaxLevel;
    });
    hero->Equipment().enchantPoints = enchantPoints;
    OnEquipSmithing(hero, slot, 1);
    return kHandled;
}

int CGameSysItemClt::RC_UseBack(QoPacket& in) {
    uint32_t itemId = 0;
    int32_t count = 0;
    if ((in << itemId << count).IsError()) return kUnreadable;
    const CItemBaseClass* itemClass = GetItemBaseClass(itemId);
    if (itemClass && itemClass->type >= kFirstBoxType && itemClass->type <= kLastBoxType) {
        const char* items = nullptr;
        const char* counts = nullptr;
        if (CallScript("Explore::GetPresentStr script error: %s", "GetPresentStr", "i:ss", itemId, &items, &counts) &&
            items && counts) {
            ShowRewards(PairRewards(items, counts, count), "UI_PRESENT_GET");
        }
    }
    Broadcast(CEV_ITEM_USED, itemId, count);
    return kHandled;
}

int CGameSysItemClt::RC_GetShow(QoPacket& in) {
    std::string items;
    std::string counts;
    if ((in << items << counts).IsError()) return kUnreadable;
    ShowRewards(PairRewards(items, counts), "UI_ITEM_GET_SHOW");
    return kHandled;
}

int CGameSysItemClt::RC_ExpItem(QoPacket&) {
    if (GetUser()) OnUseExpItem(GetUser());
    return kHandled;
}

int CGameSysItemClt::RC_ChangeChip(QoPacket& in) {
    SChangedChips changed;
    if (!changed.Serialize(in)) return kUnreadable;
    Broadcast(EVENT_CHANGE_CHIP, &changed);
    return kHandled;
}

int CGameSysItemClt::RC_KeyEquip(QoPacket&) {
    Broadcast(CEV_EQUIPPED_FULLY);
    return kHandled;
}
