/*
 * Loads the item, equipment and synthesis tables, makes item instances from them, and ties the bag
 * to the saving and loading of its player. Init has to succeed first, since the lookups by item id
 * read those tables. New and copied items both pass through NewItem for their ids, while items
 * from packets are read by ReadItem; in each case the caller owns the result. The checks for using
 * an item resolve the player, the grid and the hero step by step, and leave the decision to the
 * bag.
 */
#include "common/systems/item/item_system.h"

#include "common/model/item/bags.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/events.h"
#include "common/world/world.h"
#include "qo_lib/dbid.h"

using qo_lib::QoPacket;

QO_DEFINE_CLASS(CGsItem, CGameSystemImp, 0)

qo_lib::QoEventDefine EVENT_ITEM_SYNTHESIS("event_item_synthesis", "di");
qo_lib::QoEventDefine EVENT_ITEM_SELL("event_item_sell", "");
// The letters stand for the arguments that OnEquipSmithing broadcasts, in that order: the hero,
// the slot and the levels gained. A change to one needs the same change to the other.
qo_lib::QoEventDefine EVENT_ITEM_SMITHING("enent_item_smithing", "pii");
qo_lib::QoEventDefine EVENT_ITEM_USE_EXP("EVENT_ITEM_USE_EXP", "p");
qo_lib::QoEventDefine EVENT_ITEM_GET_SHOW("event_item_get_show", "ppii");

namespace {

// Both ids are new with each call. The object id comes from the world, so there must be one before
// items can be made.
std::unique_ptr<CItemInstance> NewItem(uint32_t itemId) {
    auto item = std::make_unique<CItemInstance>();
    item->SetItemId(itemId);
    item->objId = World()->NextFreeId();
    item->dbId = qo_lib::QoDBID::Generate();
    return item;
}

}  // namespace

CGsItem* ItemSystem_Shared() {
    return FindSystem<CGsItem>("item");
}

bool CGsItem::Init(const qo_lib::QoIni&) {
    Listen(EV_UserSave, this, &CGsItem::OnUserSave);
    Listen(EV_UserLoad, this, &CGsItem::OnUserLoad);
    return LoadResource();
}

void CGsItem::OnUserSave(CGameUser* user, qo_lib::QoDict* record, bool* failed) {
    // The flag is only ever set, not cleared, so a failure that another listener has reported
    // survives a bag that saves well.
    if (!user->GetBags().SaveBag(*record)) *failed = true;
}

void CGsItem::OnUserLoad(CGameUser* user, qo_lib::QoDict* record, bool* failed) {
    if (!user->GetBags().LoadBag(*record)) *failed = true;
}

bool CGsItem::LoadResource() {
    // The first table that fails ends the chain, and its false becomes the result of Init.
    return LoadTable(m_items, "itemtalbe.csv", ETexts::kTranslated, "load table [itemtalbe.csv] error!") &&
           LoadTable(m_equips, "equiptable.csv", ETexts::kTranslated, "load table [equip.csv] error!") &&
           LoadTable(m_syntheses, "synthesis.csv", ETexts::kNone, "load table [synthesis.csv] error!");
}

std::optional<CItemEquip> CGsItem::GetItemEquip(uint32_t itemId) const {
    const CItemEquipClass* equipClass = FindRow(m_equips, itemId);
    if (!equipClass) return std::nullopt;
    return CItemEquip{equipClass};
}

// Searches by the first ingredient, since the row's own id names the result. The type is compared
// too, because a recipe of another kind may begin with the same item.
const SItemSynthesis* CGsItem::GetChipSynthesis(uint32_t chipId) const {
    return FindRowIf(m_syntheses, [chipId](const SItemSynthesis& rule) {
        return rule.type == SItemSynthesis::kFromChips && static_cast<uint32_t>(rule.itemIds[0]) == chipId;
    });
}

// Gives null for an id that isn't in the item table. The starting level set here is also the floor
// to which subEquipSmithingExp can bring the item down.
std::unique_ptr<CItemInstance> CGsItem::CreateItem(uint32_t itemId) const {
    const CItemBaseClass* itemClass = GetItemBaseClass(itemId);
    if (!itemClass) return nullptr;
    std::unique_ptr<CItemInstance> item = NewItem(itemId);
    item->count = itemClass->countable ? itemClass->initCount : 1;
    if (item->equip) item->equip->level = itemClass->itemLevel;
    return item;
}

std::unique_ptr<CItemInstance> CGsItem::CreateItemFromMemPacket(QoPacket& in) const {
    // The two readers differ only in the member function they pass, so a packet has to be read in
    // the same form in which it was written.
    return ReadItem(in, &CItemInstance::Serialize);
}

std::unique_ptr<CItemInstance> CGsItem::CreateItemFromMemPacketDatabase(QoPacket& in) const {
    return ReadItem(in, &CItemInstance::SerializeDatabase);
}

// Takes over the count and the state of the equipment, but not the ids: the copy is an object of
// its own in the world and in the database.
std::unique_ptr<CItemInstance> CGsItem::CreateItemFromExist(const CItemInstance& item) const {
    std::unique_ptr<CItemInstance> copy = NewItem(item.itemId);
    copy->count = item.count;
    copy->equip = item.equip;
    return copy;
}

void CGsItem::OnEquipSmithing(CGameNpc* hero, int slot, int levelRose) const {
    Broadcast(EVENT_ITEM_SMITHING, hero, slot, levelRose);
}

void CGsItem::OnUseExpItem(CGameUser* user) const {
    Broadcast(EVENT_ITEM_USE_EXP, user);
}

// The count goes down to the bag by reference, so a change made there reaches the caller. A
// creature that isn't a player is refused.
bool CGsItem::CheckUseItem(CGameCreature* creature, uint32_t itemId, int grid, int& count, int heroIndex,
                           int* failed) const {
    const CGameUser* user = ObjectCast<CGameUser>(creature);
    return user && CheckUseItem(creature, itemId, grid, count, user->GetHeroes().GetHero(heroIndex), failed);
}

bool CGsItem::CheckUseItem(CGameCreature* creature, uint32_t itemId, int grid, int& count, CGameNpc* hero,
                           int* failed) const {
    const CGameUser* user = ObjectCast<CGameUser>(creature);
    return user && user->GetBags().checkUseItem(itemId, grid, count, hero, failed);
}

bool CGsItem::CheckUseItemId(CGameCreature* creature, uint32_t objId, int& count, int heroIndex) const {
    const CGameUser* user = ObjectCast<CGameUser>(creature);
    int grid = 0;
    // The search also fills in the grid, so the item id and the grid passed on belong to the same
    // instance.
    const CItemInstance* item = user ? user->GetBags().GetItemWithObjID(objId, &grid) : nullptr;
    return item && CheckUseItem(creature, item->itemId, grid, count, heroIndex);
}
