#pragma once

#include <cstdint>
#include <string>

#include "common/protocol/misc.h"

// The gifts of a player's first seven days. The messages belong to the game system "misc".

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

namespace s2c_seven_days {
template <class... Fields>
using Message = SystemMessage<kMiscSystemName, Fields...>;

constexpr Message<SDayGift> kTaken{128};
}  // namespace s2c_seven_days

namespace c2s_seven_days {
template <class... Fields>
using Request = SystemRequest<kMiscSystemName, Fields...>;

constexpr Request<> kTake{121};
}  // namespace c2s_seven_days
