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

// Why a bag changed. The bag only passes it on, so a caller may use its own number.
enum EItemLog : int {
    kItemLogNone = 0,
    kItemLogReward = 502,
    kItemLogItemBox = 505,
    kItemLogDuplicateHero = 514,
};

// The smithing progress of one piece of equipment.
struct CItemEquip {
    const CItemEquipClass* equipClass = nullptr;  // never null in an item
    uint16_t exp = 0;                             // within the level
    uint8_t level = 0;
};

// One item or one stack of items. The item system creates it, and a bag, a hero's slot or another holder owns it.
//
// Its classes are rows of the item system's tables. An item that the server knows but our tables don't has no class.
class CItemInstance : public qo_lib::QoObject {
    QO_CLASS(CItemInstance)

public:
    bool isEquip() const;
    bool NeedLog() const;

    int AddItemCount(int pieces);  // returns how many didn't fit
    int SubItemCount(int pieces);  // returns 0 when pieces remain, otherwise its argument

    // Sets the id and its class, and new smithing data when it is equipment.
    void SetItemId(uint32_t id);

    // A failure also sets the packet's error flag.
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
