#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>

#include "common/model/creature/attributes.h"
#include "common/model/item/item.h"
#include "qo_lib/event.h"

class CGameNpc;

extern qo_lib::QoEventDefine EVENT_HERO_BEFORE_EQUIP;   // hero, slot; it is worn but adds nothing yet
extern qo_lib::QoEventDefine EVENT_HERO_EQUIP;          // hero, slot
extern qo_lib::QoEventDefine EVENT_HERO_AFTER_UNEQUIP;  // hero, slot

// The six pieces that a hero wears, which it owns. The hero's colour level says which item each slot takes.
//
// A piece adds to the hero's temporary attributes what it was worth when it was put on, and takes the same back:
// to let smithing count, take it off and put it on again. An item that is refused stays with the caller.
class CEquipContainer : public qo_lib::QoObject {
    QO_CLASS(CEquipContainer)

public:
    static constexpr int kSlotCount = 6;

    explicit CEquipContainer(CGameNpc* owner = nullptr) : m_owner(owner) {}
    ~CEquipContainer() override;

    void Destroy();

    static bool isVaildEquipPart(int slot) { return slot >= 0 && slot < kSlotCount; }

    void loadCanEquipIndex();                // finds the hero's step of advancement and the items that it takes
    uint32_t GetAdvancedId();                // finds it anew
    uint32_t GetEquipIndex(int slot) const;  // the item id that the slot takes, as last found

    CItemInstance* GetEquip(int slot) const { return isVaildEquipPart(slot) ? m_slots[slot].item.get() : nullptr; }
    CItemInstance* FindEquip(int slot, uint32_t* itemId);  // and its id, or null and the id that the slot takes
    int CountWorn() const;
    bool CheckAllEquip() const { return CountWorn() == kSlotCount; }
    bool CheckEquip(CItemInstance* item, int slot, bool reload);

    bool Equip(std::unique_ptr<CItemInstance>&& item, int slot, bool check, bool notify);  // into an empty slot
    bool setEquip(std::unique_ptr<CItemInstance>&& item, int slot, bool check);            // in place of what is there
    std::unique_ptr<CItemInstance> UnEquip(int slot, bool notify);
    bool UnEquipAll();  // destroys them; true when there were six
    // For a change of what a worn piece is worth. Nobody is told of it; nothing for an empty slot.
    void Alter(int slot, const std::function<void(CItemInstance&)>& change);

    bool Serialize(qo_lib::QoPacket& packet);
    bool SerializeDatabase(qo_lib::QoPacket& packet);

    uint32_t enchantPoints = 0;  // smithed into these pieces; an advance gives some back as items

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
