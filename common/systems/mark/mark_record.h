#pragma once

#include <array>
#include <cstdint>

namespace qo_lib {
class QoPacket;
}

// One of a player's two marks: an engraving that raises three attributes of all the player's heroes.
struct MarkUserInfo {
    struct Entry {
        uint8_t attributeCode = 0;
        int32_t potential = 0;
        int32_t levelValue = 0;   // follows from type and level, and so is not stored
        int32_t washedValue = 0;  // the sum of the washes kept
        int32_t washResult = 0;   // what the last wash offers
    };

    bool IsOpen() const { return type != 0; }
    bool IsFullyWashed() const;  // each entry has reached its maximum, so refining it again can bring nothing
    void Reset(uint8_t newType);
    void ResetInfo(const MarkUserInfo& other) { *this = other; }

    bool Serialize(qo_lib::QoPacket& packet);
    bool SerializeDB(qo_lib::QoPacket& packet);
    bool SerializeWash(qo_lib::QoPacket& packet);

    uint8_t type = 0;
    int16_t level = 0;  // 1 after a Reset
    uint8_t washPending = 0;
    std::array<Entry, 3> entries;
};
