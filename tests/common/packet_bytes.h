#pragma once

#include <string>

#include "common/world/wire.h"

inline std::string BytesOf(const qo_lib::QoPacket& packet) {
    return {packet.GetData(), static_cast<size_t>(packet.GetDataSize())};
}

// The bytes of a packet with these fields.
template <class... Fields>
std::string Bytes(Fields... fields) {
    qo_lib::QoPacket packet(qo_lib::QoPacket::kMaxCapacity);
    return BytesOf(WritePacket(packet, fields...));
}
