/*
 * Keeps one shop's entries and turns them into two forms: Serialize carries the entry ids and
 * SerializeDatabase leaves them out. Both begin with SerializeHead, whose count tells how many
 * entries follow.
 */
#include "common/systems/shop/shop.h"

#include "common/model/record/record_io.h"
#include "common/world/game_object.h"
#include "qo_lib/lua_binder.h"

using qo_lib::QoPacket;

bool CShop::StaticInitScript(qo_lib::QoLuaScript& script) {
    const qo_lib::QoLuaMethod<CShop> methods[] = {
        {"addItem", &CShop::addItem},
        {"GetShopType", &CShop::GetShopType},
    };
    return qo_lib::QoLuaClassBinder<CShop>::Init(script, methods);
}

// The new entry starts unsold, with price and costType 0.
void CShop::addItem(int itemId, int amount) {
    entries.push_back({CGameObject::GetNextObjId(), static_cast<uint32_t>(itemId), amount});
}

void CShop::setItemPrice(int index, int price, int costType) {
    if (SShopInfo* entry = GetShopInfo(index)) {
        entry->price = price;
        entry->costType = costType;
    }
}

SShopInfo* CShop::GetShopInfo(int index) {
    // The cast turns a negative index into a very large number, so one comparison rejects both
    // ends.
    return static_cast<size_t>(index) < entries.size() ? &entries[index] : nullptr;
}

// The index is written only when the entry is found, and may be null. The pointer leads into the
// vector, so addItem or Clear can make it invalid.
SShopInfo* CShop::GetShopInfo(uint32_t entryId, int* index) {
    for (SShopInfo& entry : entries) {
        if (entry.entryId != entryId) continue;
        if (index) *index = static_cast<int>(&entry - entries.data());
        return &entry;
    }
    return nullptr;
}

size_t CShop::SerializeHead(QoPacket& packet) {
    const size_t count = SerializeCount<int32_t>(packet, entries.size());
    packet << diamondRefreshes << lastRefreshTime << lastResetTime;
    return count;
}

bool CShop::Serialize(QoPacket& packet) {
    // SerializeHead runs before SerializeElements because it is an argument, so the head comes
    // first in the packet.
    SerializeElements(packet, entries, SerializeHead(packet),
                      [&](SShopInfo& entry) { packet << entry.entryId << entry.itemId << entry.amount << entry.sold; });
    return !packet.IsError();
}

bool CShop::SerializeDatabase(QoPacket& packet) {
    // When reading, the stored version replaces the 2; records of version 1 have no sold field to
    // read.
    uint16_t version = 2;
    packet << version;
    SerializeElements(packet, entries, SerializeHead(packet), [&](SShopInfo& entry) {
        packet << entry.itemId << entry.amount;
        if (version == 2) packet << entry.sold;
        if (packet.IsReading()) entry.entryId = CGameObject::GetNextObjId();
    });
    return !packet.IsError();
}
