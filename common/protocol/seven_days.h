#pragma once

#include <cstdint>
#include <string>

#include "common/protocol/misc.h"

// The gifts of a player's first seven days. The commands belong to the game system "misc".

namespace c2s_seven_days {
enum Id : int16_t { kTake = 121 };
constexpr const char* SystemOf(Id) {
    return kMiscSystemName;
}
}  // namespace c2s_seven_days

namespace s2c_seven_days {
enum Id : int16_t { kTaken = 128 };  // SDayGift
constexpr const char* SystemOf(Id) {
    return kMiscSystemName;
}
}  // namespace s2c_seven_days

struct SDayGift {
    uint8_t refused = 0;       // not 0: nothing follows
    int32_t day = 0;           // 0 to 6
    uint32_t takenOn = 0;      // as CGameUser::days counts
    bool asFragments = false;  // the player already had its hero
    std::string codes;         // of the rewards, separated by ";", and so their counts
    std::string counts;

    bool Serialize(qo_lib::QoPacket& packet) {
        packet << refused;
        if (refused == 0) packet << day << takenOn << asFragments << codes << counts;
        return !packet.IsError();
    }
};
