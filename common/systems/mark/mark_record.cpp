#include "common/systems/mark/mark_record.h"

#include "qo_lib/packet.h"

using qo_lib::QoPacket;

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
    for (Entry& entry : entries)
        packet << entry.attributeCode << entry.washedValue << entry.potential << entry.washResult;
    return !packet.IsError();
}

bool MarkUserInfo::SerializeWash(QoPacket& packet) {
    packet << washPending;
    for (Entry& entry : entries) packet << entry.washResult;
    return !packet.IsError();
}
