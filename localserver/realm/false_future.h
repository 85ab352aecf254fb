#pragma once

#include <cstdint>

#include "common/world/game_host.h"

namespace localserver {

// A machine's clock may have been ahead for a while. What was stored then would block a player until that date, so a
// time that lies further ahead than it is ever set has passed. A feature asks when a login begins, or when it starts.
//
//     void OnEnter(Player& player) override { EndFalseFuture(player.user->pveOrvik.coolDownEnd, Setting("cool_time"));
//     }
inline void EndFalseFuture(uint32_t& time, uint32_t longestSeconds) {
    const uint32_t now = GetServerTime();
    if (time > now && time - now > longestSeconds) time = now;
}

}  // namespace localserver
