/*
 * Puts pieces on a hero and takes them off while keeping the hero's temporary attributes in step.
 * A slot remembers the item id it accepts, the item it owns and the exact bonuses it has added.
 * Equip and UnEquip change the slot's item first and then call EquipData, which settles the
 * attributes; setEquip, UnEquipAll and Alter are built on these two. Reading goes through
 * setEquip, so loaded pieces add bonuses and send events too.
 */
#include "common/model/item/equipment.h"

#include <algorithm>
#include <utility>

#include "common/data/npc_table.h"
#include "common/expr/game_expression.h"
#include "common/model/creature/npc.h"
#include "common/model/item/item_tables.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_system.h"
#include "common/world/events.h"
#include "qo_lib/packet.h"

using qo_lib::QoPacket;

QO_DEFINE_CLASS(CEquipContainer, qo_lib::QoObject, 0)

qo_lib::QoEventDefine EVENT_HERO_BEFORE_EQUIP("event_hero_before_equip", "pi");
qo_lib::QoEventDefine EVENT_HERO_EQUIP("event_hero_equip", "pi");
qo_lib::QoEventDefine EVENT_HERO_AFTER_UNEQUIP("event_hero_after_unequip", "pi");

namespace {

// Version 1 ends after the slots, so reading it leaves enchantPoints as it was.
enum EStorageVersion : uint8_t { kWithoutEnchantPoints = 1, kWithEnchantPoints = 2 };

}  // namespace

// No bonuses are taken back here, so Destroy has to run while the owner still exists.
CEquipContainer::~CEquipContainer() {
    if (CountWorn() > 0) qo_lib::qoLog().Error("[CEquipContainer::~CEquipContainer] error Destroy");
}

void CEquipContainer::Destroy() {
    UnEquipAll();
    m_advancedId = 0;
    for (SSlot& slot : m_slots) slot.acceptedId = 0;
}

// Starts at the hero's default step and follows nextId once for each colour level gained: from
// default level 1 to level 3 makes two moves. A chain that ends early gives its last step. When a
// step isn't found, the earlier ids stay. Pieces already worn aren't checked against the new ids.
void CEquipContainer::loadCanEquipIndex() {
    const CGameSystemHero* heroes = HeroSystem_Shared();
    const auto* npc = m_owner ? m_owner->GetNpcInfo() : nullptr;
    if (!heroes || !npc) return;

    const SHeroAdvanced* step = heroes->FindHeroAdvanced(npc->defaultAdvancedId);
    for (int color = npc->defaultColorLevel; color < m_owner->data.colorLevel && step && step->nextId; ++color) {
        step = heroes->FindHeroAdvanced(step->nextId);
    }
    if (!step) return;
    m_advancedId = step->id;
    for (int slot = 0; slot < kSlotCount; ++slot) m_slots[slot].acceptedId = step->equipIds[slot];
}

uint32_t CEquipContainer::GetAdvancedId() {
    loadCanEquipIndex();
    return m_advancedId;
}

uint32_t CEquipContainer::GetEquipIndex(int slot) const {
    return isVaildEquipPart(slot) ? m_slots[slot].acceptedId : 0;
}

CItemInstance* CEquipContainer::FindEquip(int slot, uint32_t* itemId) {
    if (!itemId) return nullptr;
    loadCanEquipIndex();
    CItemInstance* item = GetEquip(slot);
    *itemId = item ? item->itemId : GetEquipIndex(slot);
    return item;
}

int CEquipContainer::CountWorn() const {
    const auto isFilled = [](const SSlot& slot) { return slot.item != nullptr; };
    return static_cast<int>(std::count_if(m_slots.begin(), m_slots.end(), isFilled));
}

bool CEquipContainer::CheckEquip(CItemInstance* item, int slot, bool reload) {
    return item && isVaildEquipPart(slot) && !GetEquip(slot) && Suits(*item, slot, reload);
}

// The slot must be valid, because it is used as an index unchecked. isEquip also proves that the
// item has a class, which the later tests read. The conditions are judged for the hero's master
// with the hero as target, whereas EquipData works out bonuses for the hero.
bool CEquipContainer::Suits(CItemInstance& item, int slot, bool reload) {
    if (reload) loadCanEquipIndex();
    if (!item.isEquip() || item.itemId != m_slots[slot].acceptedId) return false;
    if (!m_owner || m_owner->GetLevel() < item.itemClass->minLevel || !m_owner->GetMaster()) return false;

    SExprContent context(m_owner->GetMaster());
    context.target = m_owner;
    context.item = &item;
    return GameExpr()->GetExprListBool(item.itemClass->releaseConditions, context);
}

bool CEquipContainer::Equip(std::unique_ptr<CItemInstance>&& item, int slot, bool check, bool notify) {
    if (!item || !isVaildEquipPart(slot) || GetEquip(slot) || (check && !Suits(*item, slot, true))) return false;
    m_slots[slot].item = std::move(item);
    if (notify) OnBeforeEquip(slot);
    EquipData(m_slots[slot]);
    if (notify) OnAfterEquip(slot);
    return true;
}

// The check comes before UnEquip, so a refused item leaves the old piece on. Otherwise the old
// piece is destroyed.
bool CEquipContainer::setEquip(std::unique_ptr<CItemInstance>&& item, int slot, bool check) {
    if (!item || !isVaildEquipPart(slot) || (check && !Suits(*item, slot, true))) return false;
    UnEquip(slot, true);
    return Equip(std::move(item), slot, false, true);
}

std::unique_ptr<CItemInstance> CEquipContainer::UnEquip(int slot, bool notify) {
    if (!GetEquip(slot)) return nullptr;
    // The slot must be empty before EquipData runs, or the bonuses would be added again.
    std::unique_ptr<CItemInstance> item = std::move(m_slots[slot].item);
    EquipData(m_slots[slot]);
    if (notify) OnAfterUnEquip(slot);
    return item;
}

bool CEquipContainer::UnEquipAll() {
    const bool woreAll = CheckAllEquip();
    for (int slot = 0; slot < kSlotCount; ++slot) UnEquip(slot, true);
    return woreAll;
}

// The bonus must be taken back and added anew around the change: a piece that goes from 10 to 15
// loses 10 and gains 15. It goes back on unchecked, even if it no longer suits the slot.
void CEquipContainer::Alter(int slot, const std::function<void(CItemInstance&)>& change) {
    std::unique_ptr<CItemInstance> item = UnEquip(slot, false);
    if (!item) return;
    change(*item);
    Equip(std::move(item), slot, false, false);
    if (m_owner) m_owner->data.Recompute();
}

void CEquipContainer::OnBeforeEquip(int slot) {
    Broadcast(EVENT_HERO_BEFORE_EQUIP, m_owner, slot);
}

void CEquipContainer::OnAfterEquip(int slot) {
    Broadcast(EVENT_HERO_EQUIP, m_owner, slot);
}

void CEquipContainer::OnAfterUnEquip(int slot) {
    Broadcast(EVENT_HERO_AFTER_UNEQUIP, m_owner, slot);
}

// Takes back what the slot has added so far, and adds what its item is worth now.
void CEquipContainer::EquipData(SSlot& slot) {
    if (!m_owner) return;
    auto& attrs = m_owner->data.attrs;
    // Subtracts the remembered number and not a fresh one. If 12 was added and the formula now
    // gives 20, 12 is taken back. Zeroing it makes a second call harmless.
    for (int attr = 0; attr < kAttrCount; ++attr) attrs[attr].SubATemp(std::exchange(slot.added[attr], 0));
    if (!slot.item || !slot.item->equip) return;

    SExprContent context(m_owner);
    context.item = slot.item.get();
    const CItemEquipClass& equipClass = *slot.item->equip->equipClass;
    for (int attr = 0; attr < kAttrCount; ++attr) {
        slot.added[attr] = equipClass.bonuses[attr].GetTotal(context);
        attrs[attr].AddATemp(slot.added[attr]);
    }
}

bool CEquipContainer::Serialize(QoPacket& packet) {
    uint8_t slotCount = kSlotCount;  // always six, whatever is read here
    packet << slotCount;
    SerializeSlots(packet, kSlotCount, &CItemInstance::Serialize);
    if (!packet.IsError()) packet << enchantPoints;
    return !packet.IsError();
}

bool CEquipContainer::SerializeDatabase(QoPacket& packet) {
    // SerializeSlots leaves a slot alone when it reads it as empty, so old pieces must go first.
    if (packet.IsReading()) UnEquipAll();
    uint8_t version = kWithEnchantPoints;
    packet << version;
    if (version != kWithoutEnchantPoints && version != kWithEnchantPoints) return true;

    uint8_t slotCount = kSlotCount;
    packet << slotCount;
    SerializeSlots(packet, slotCount, &CItemInstance::SerializeDatabase);
    if (version == kWithEnchantPoints && !packet.IsError()) packet << enchantPoints;
    return !packet.IsError();
}

// A slot that is read as empty keeps its item.
void CEquipContainer::SerializeSlots(QoPacket& packet, int count, ItemForm form) {
    // The count may come from stored data. If it says 8, all eight are read to keep the packet in
    // step, and setEquip refuses the last two because they aren't valid slots.
    for (int slot = 0; slot < count && !packet.IsError(); ++slot) {
        bool present = packet.IsWritting() && GetEquip(slot);
        packet << present;
        if (!present) continue;
        if (packet.IsWritting()) {
            (GetEquip(slot)->*form)(packet);
        } else {
            // Loaded pieces skip the level and condition checks. A failed read gives null, which
            // setEquip refuses.
            setEquip(ReadItem(packet, form), slot, false);
        }
    }
}
