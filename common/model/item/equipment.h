#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>

#include "common/model/creature/attributes.h"
#include "common/model/item/item.h"
#include "qo_lib/event.h"

class CGameNpc;

extern qo_lib::QoEventDefine EVENT_HERO_BEFORE_EQUIP;   // hero, slot; the item is worn but adds nothing yet
extern qo_lib::QoEventDefine EVENT_HERO_EQUIP;          // hero, slot
extern qo_lib::QoEventDefine EVENT_HERO_AFTER_UNEQUIP;  // hero, slot

// The six pieces that a hero wears. This class owns them. The hero's colour level decides which item each slot takes.
//
// A piece adds what it was worth when it was put on to the hero's temporary attributes, and later takes the same back.
// So to apply new smithing, take the piece off and put it on again. An item that is refused stays with the caller.
class CEquipContainer : public qo_lib::QoObject {
    QO_CLASS(CEquipContainer)

public:
    static constexpr int kSlotCount = 6;

    explicit CEquipContainer(CGameNpc* owner = nullptr) : m_owner(owner) {}
    ~CEquipContainer() override;

    void Destroy();

    static bool isVaildEquipPart(int slot) { return slot >= 0 && slot < kSlotCount; }

    void loadCanEquipIndex();                // finds the hero's step of advancement and the items for it
    uint32_t GetAdvancedId();                // searches for it again
    uint32_t GetEquipIndex(int slot) const;  // the item id that the slot takes, from the last search

    CItemInstance* GetEquip(int slot) const { return isVaildEquipPart(slot) ? m_slots[slot].item.get() : nullptr; }
    CItemInstance* FindEquip(int slot, uint32_t* itemId);  // and its id, or null and the id that the slot takes
    int CountWorn() const;
    bool CheckAllEquip() const { return CountWorn() == kSlotCount; }
    bool CheckEquip(CItemInstance* item, int slot, bool reload);

    bool Equip(std::unique_ptr<CItemInstance>&& item, int slot, bool check, bool notify);  // into an empty slot
    bool setEquip(std::unique_ptr<CItemInstance>&& item, int slot, bool check);            // replaces the current item
    std::unique_ptr<CItemInstance> UnEquip(int slot, bool notify);
    bool UnEquipAll();  // destroys them; true when there were six
    // For a change in what a worn piece is worth. No event is sent, and an empty slot does nothing.
    void Alter(int slot, const std::function<void(CItemInstance&)>& change);

    bool Serialize(qo_lib::QoPacket& packet);
    bool SerializeDatabase(qo_lib::QoPacket& packet);

    uint32_t enchantPoints = 0;  // the smithing points in these pieces; an advance returns some of them as items

private:
    struct SSlot {
        uint32_t acceptedId = 0;
        std::unique_ptr<CItemInstance> item;
        std::array<int, kAttrCount> added{};
    };

    bool Suits(CItemInstance& item, int slot, bool reload);
    void OnBeforeEquip(int slot);
    void OnAfterEquip(int slot);
    void OnAfterUnEquip(int slot);
    void EquipData(SSlot& slot);
    void SerializeSlots(qo_lib::QoPacket& packet, int count, ItemForm form);

    CGameNpc* const m_owner;
    uint32_t m_advancedId = 0;
    std::array<SSlot, kSlotCount> m_slots;
};
