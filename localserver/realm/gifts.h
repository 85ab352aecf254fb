#pragma once

#include "localserver/local_servers.h"

class CGameUser;

namespace localserver {

// By the shared rules, with their limits and events. False for a hero or item that is unknown or finds no room.
// Grant and LocalServers::Give stand on it. A feature calls Grant, which also tells the client and minds the overflow.
bool Give(CGameUser& user, Gift gift, int amount, uint32_t id);

}  // namespace localserver
