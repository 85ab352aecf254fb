#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "qo_lib/object.h"

namespace qo_lib {
class QoPacket;
}

struct CItemBaseClass;
struct CItemEquipClass;

// Why a bag changed. The bag only hands it on, so a caller may use a number of its own.
enum EItemLog : int {
    kItemLogNone = 0,
    kItemLogReward = 502,
    kItemLogItemBox = 505,
    kItemLogDuplicateHero = 514,
};

// How far one piece of equipment has been smithed.
struct CItemEquip {
    const CItemEquipClass* equipClass = nullptr;  // never null in an item
    uint16_t exp = 0;                             // within the level
    uint8_t level = 0;
};

// One item or one stack of items, made by the item system and owned by a bag, a hero's slot or whoever holds it.
//
// Its classes are rows of the item system's tables. An item that the server knows and our tables don't has none.
class CItemInstance : public qo_lib::QoObject {
    QO_CLASS(CItemInstance)

public:
    bool isEquip() const;
    bool NeedLog() const;

    int AddItemCount(int pieces);  // answers how many did not fit
    int SubItemCount(int pieces);  // answers 0 when pieces remain, else its argument

    // Takes the id with its class, and fresh smithing data when that is equipment.
    void SetItemId(uint32_t id);

    // A failure is also the packet's error flag.
    bool Serialize(qo_lib::QoPacket& packet);
    bool SerializeDatabase(qo_lib::QoPacket& packet);  // reading gives a new object id

    uint64_t dbId = 0;
    uint32_t objId = 0;
    uint32_t itemId = 0;
    int32_t count = 0;
    const CItemBaseClass* itemClass = nullptr;
    std::optional<CItemEquip> equip;

private:
    bool SerializeFields(qo_lib::QoPacket& packet, uint16_t identity);
};

using ItemForm = bool (CItemInstance::*)(qo_lib::QoPacket&);  // Serialize or SerializeDatabase

std::unique_ptr<CItemInstance> ReadItem(qo_lib::QoPacket& in, ItemForm form);  // null when that fails
