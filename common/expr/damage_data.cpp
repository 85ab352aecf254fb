/*
 * Streams the three data fields in a fixed order and returns false if the packet reports an error
 * afterwards.
 */
#include "common/expr/damage_data.h"

#include "qo_lib/packet.h"

bool SDamageData::Serialize(qo_lib::QoPacket& packet) {
    packet << creatureId << flags << value;
    return !packet.IsError();
}
