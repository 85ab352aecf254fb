#pragma once

#include "localserver/local_servers.h"

class CGameUser;

namespace localserver {

// By the shared rules, with their limits and events. False for a hero or item that is unknown or finds no room.
// It is for making up a user; a feature rewards a player with Grant.
bool Give(CGameUser& user, Gift gift, int amount, uint32_t id);

}  // namespace localserver
