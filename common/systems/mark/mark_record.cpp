/*
 * Resets a mark and passes it through a packet in three forms, whose field order is the format, so
 * reordering one breaks its reader.
 */
#include "common/systems/mark/mark_record.h"

#include <algorithm>

#include "qo_lib/packet.h"

using qo_lib::QoPacket;

bool MarkUserInfo::IsFullyWashed() const {
    // An entry with potential 0 has not been filled in, so it counts as unfinished although 0 >=
    // 0.
    return std::all_of(entries.begin(), entries.end(),
                       [](const Entry& entry) { return entry.potential > 0 && entry.washedValue >= entry.potential; });
}

void MarkUserInfo::Reset(uint8_t newType) {
    *this = {};
    type = newType;
    level = 1;
}

bool MarkUserInfo::Serialize(QoPacket& packet) {
    packet << type << level << washPending;
    for (Entry& entry : entries) {
        packet << entry.attributeCode << entry.washedValue << entry.potential << entry.levelValue << entry.washResult;
    }
    return !packet.IsError();
}

bool MarkUserInfo::SerializeDB(QoPacket& packet) {
    packet << type << level << washPending;
    // levelValue is left out here, so after loading it has to be filled again from type and level.
    for (Entry& entry : entries)
        packet << entry.attributeCode << entry.washedValue << entry.potential << entry.washResult;
    return !packet.IsError();
}

bool MarkUserInfo::SerializeWash(QoPacket& packet) {
    packet << washPending;
    for (Entry& entry : entries) packet << entry.washResult;
    return !packet.IsError();
}
