#pragma once

#include <cstdint>

#include "common/model/creature/npc.h"
#include "common/world/message.h"
#include "common/world/world.h"

// The messages of the game system "map", by which the server puts the player's hero and others on a map whose fight
// it runs. The client sends none.

inline constexpr char kMapSystemName[] = "map";

// The map with its state, and where the player's hero stands on it.
struct SMapEntry {
    bool Serialize(qo_lib::QoPacket& packet) {
        packet << mapId << instanceId << first << second << type << clockMs;
        return !(packet << x << direction << side).IsError();
    }

    uint16_t mapId = 0;
    uint32_t instanceId = 0;
    uint32_t first = 0;  // these two are only passed on
    uint32_t second = 0;
    uint8_t type = 0;     // an EMapType
    int32_t clockMs = 0;  // as in CMap
    int32_t x = 0;
    int8_t direction = 0;
    uint8_t side = 0;
};

// A creature. The receiver gets the one that its own world has, or else a new one.
struct SNpcReference {
    bool Serialize(qo_lib::QoPacket& packet) {
        if (packet.IsWritting()) {
            CGameWorld::WriteObject(*npc, packet);
        } else {
            npc = ObjectCast<CGameNpc>(World()->ReadObject(packet, isNew, CGameNpc::ClassRecord()));
        }
        return npc && !packet.IsError();
    }

    CGameNpc* npc = nullptr;
    bool isNew = false;
};

// Everything that the others see of a creature, read into the creature itself.
inline void SerializeWholeAppearance(qo_lib::QoPacket& packet, CGameNpc& npc) {
    npc.SerializeAppearance(packet, kSerializeAll);
}
using SNpcAppearance = Form<&SerializeWholeAppearance>;

namespace s2c_map {
template <class... Fields>
using Message = SystemMessage<kMapSystemName, Fields...>;

constexpr Message<SMapEntry> kEnter{101};
constexpr Message<> kLeave{102};
constexpr Message<SNpcReference, SNpcAppearance> kOthersEnter{103};
constexpr Message<Rows<uint8_t, uint32_t>> kOthersLeave{104};  // creatures
}  // namespace s2c_map
