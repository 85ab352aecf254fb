/*
 * Passes only id, level and luck through a packet; the copy leaves luck, active, topLevel and
 * needColor untouched.
 */
#include "common/systems/group/group_record.h"

#include "qo_lib/packet.h"

bool GroupUserInfo::Serialize(qo_lib::QoPacket& packet) {
    return !(packet << id << level << luck).IsError();
}

void GroupUserInfo::ResetInfo(const GroupUserInfo& other) {
    id = other.id;
    level = other.level;
    row = other.row;
    attributeCode = other.attributeCode;
    attributeValue = other.attributeValue;
}
