#pragma once

#include <cstdint>
#include <vector>

#include "qo_lib/packet.h"

// The commands of the game system "map", by which the server puts the player's hero and others on a map whose fight
// it runs. The client sends none.

constexpr char kMapSystemName[] = "map";

namespace s2c_map {
enum Id : int16_t {
    kEnter = 101,        // SMapEntry
    kLeave = 102,        // nothing
    kOthersEnter = 103,  // an object reference, then the creature's whole appearance
    kOthersLeave = 104,  // byte count, that many uint32 object ids
};
constexpr const char* SystemOf(Id) {
    return kMapSystemName;
}
}  // namespace s2c_map

// The map with its state, and where the player's hero stands on it.
struct SMapEntry {
    bool Serialize(qo_lib::QoPacket& packet) {
        packet << mapId << instanceId << first << second << type << third;
        return !(packet << x << direction << side).IsError();
    }

    uint16_t mapId = 0;
    uint32_t instanceId = 0;
    uint32_t first = 0;  // these three are only passed on
    uint32_t second = 0;
    uint8_t type = 0;  // an EMapType
    int32_t third = 0;
    int32_t x = 0;
    int8_t direction = 0;
    uint8_t side = 0;
};
