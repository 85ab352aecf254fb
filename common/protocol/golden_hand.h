#pragma once

#include <cstdint>
#include <vector>

#include "common/model/record/record_io.h"
#include "common/protocol/misc.h"

// The golden hand's commands in the game system "misc".

namespace c2s_golden_hand {
enum Id : int16_t {
    kUse = 106,
    kUseSeveral = 113,  // as often as CheckMoreHand allows
};
constexpr const char* SystemOf(Id) {
    return kMiscSystemName;
}
}  // namespace c2s_golden_hand

namespace s2c_golden_hand {
enum Id : int16_t {
    kUsed = 106,         // byte EGoldHandResult
    kUsedSeveral = 112,  // SHandUses
};
constexpr const char* SystemOf(Id) {
    return kMiscSystemName;
}
}  // namespace s2c_golden_hand

struct SHandUses {
    std::vector<uint8_t> multipliers;  // of the gold; that of the last use comes first. None for a refusal

    bool Serialize(qo_lib::QoPacket& packet) {
        SerializeList<uint8_t>(packet, multipliers, [&packet](uint8_t& multiplier) { packet << multiplier; });
        return !packet.IsError();
    }
};
