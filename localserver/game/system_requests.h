#pragma once

#include <cstdint>
#include <string_view>

#include "localserver/game/player.h"

namespace localserver {

// False for a request that is unknown or unreadable.
bool HandleSystemRequest(Player& player, std::string_view system, int16_t id, QoPacket& in);

void SendChallenge(Player& player);
uint32_t ChallengeEndTime(const CGameUser& user);  // a new role has so long for the time-limited challenge

}  // namespace localserver
