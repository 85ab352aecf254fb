#pragma once

#include <cstdint>

#include "common/world/game_host.h"

namespace localserver {

// A machine's clock may have been ahead for a while. Times that were stored then would block a player until that date.
// So a time that lies further ahead than it can ever be set counts as over. A feature checks this when a login begins,
// or when it starts.
//
//     EndFalseFuture(player.user->pveOrvik.coolDownEnd, Setting("cool_time"));
inline void EndFalseFuture(uint32_t& time, uint32_t longestSeconds) {
    const uint32_t now = GetServerTime();
    if (time > now && time - now > longestSeconds) time = now;
}

}  // namespace localserver
