/*
 * Holds an item's count, class and smithing data and moves them through a packet. Serialize and
 * SerializeDatabase share SerializeFields but write different ids, and the database form starts
 * with a version byte. Classes aren't stored: SetItemId looks them up again while reading.
 */
#include "common/model/item/item.h"

#include <algorithm>

#include "common/systems/item/item_system.h"
#include "common/world/world.h"
#include "qo_lib/packet.h"

using qo_lib::QoPacket;

QO_DEFINE_CLASS(CItemInstance, qo_lib::QoObject, 0)

namespace {

// These bits are part of the written data and say which fields follow the item id.
enum EField : uint16_t { kDbId = 0x01, kObjId = 0x02, kCount = 0x04, kSmithingLevel = 0x08, kSmithingExp = 0x10 };

constexpr uint8_t kStorageVersion = 1;

}  // namespace

bool CItemInstance::isEquip() const {
    return itemClass && itemClass->useType == CItemBaseClass::kUseEquip;
}

bool CItemInstance::NeedLog() const {
    return itemClass && itemClass->needLog;
}

// With maxCount 99 and 95 held, adding 10 stops at 99 and returns 6. Without a class nothing fits.
int CItemInstance::AddItemCount(int pieces) {
    if (!itemClass || pieces <= 0 || count >= itemClass->maxCount) return pieces;
    const int added = static_cast<int>(std::min<int64_t>(pieces, int64_t{itemClass->maxCount} - count));
    count += added;
    return pieces - added;
}

// From 5, taking 3 leaves 2 and returns 0; taking 8 leaves 0 and returns 8.
int CItemInstance::SubItemCount(int pieces) {
    if (count <= 0 || pieces < 0) return pieces;
    count -= std::min(pieces, count);
    return count > 0 ? 0 : pieces;
}

void CItemInstance::SetItemId(uint32_t id) {
    const CGsItem* items = ItemSystem_Shared();
    itemId = id;
    itemClass = items ? items->GetItemBaseClass(id) : nullptr;
    equip = isEquip() ? items->GetItemEquip(id) : std::nullopt;
}

bool CItemInstance::Serialize(QoPacket& packet) {
    return SerializeFields(packet, objId ? kObjId : 0);
}

bool CItemInstance::SerializeDatabase(QoPacket& packet) {
    uint8_t version = kStorageVersion;
    packet << version;
    if (version != kStorageVersion) packet.SetError();
    if (packet.IsError() || !SerializeFields(packet, dbId ? kDbId : 0)) return false;
    // The object id isn't stored, so a loaded item gets a free one, or 0 when there is no world.
    if (packet.IsReading()) objId = World() ? World()->NextFreeId() : 0;
    return true;
}

// "identity" selects which of the two ids is written. Fields with the value 0 are left out.
bool CItemInstance::SerializeFields(QoPacket& packet, uint16_t identity) {
    uint16_t fields = identity;
    if (count) fields |= kCount;
    if (equip && equip->level) fields |= kSmithingLevel;
    if (equip && equip->exp) fields |= kSmithingExp;

    packet << fields << itemId;
    if (packet.IsError()) return false;
    // This must come before the smithing fields, because it creates the data they are read into.
    if (packet.IsReading()) SetItemId(itemId);

    if (fields & kDbId) packet << dbId;
    if (fields & kObjId) packet << objId;
    if (fields & kCount) packet << count;
    if (equip && fields & kSmithingLevel) packet << equip->level;
    if (equip && fields & kSmithingExp) packet << equip->exp;
    return !packet.IsError();
}

std::unique_ptr<CItemInstance> ReadItem(QoPacket& in, ItemForm form) {
    auto item = std::make_unique<CItemInstance>();
    if (!in.IsReading() || !(*item.*form)(in)) return nullptr;
    return item;
}
