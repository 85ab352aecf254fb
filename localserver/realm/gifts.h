#pragma once

#include "localserver/local_servers.h"

class CGameUser;

namespace localserver {

// Gives a reward by the shared rules, with their limits and events. False for a hero or item that is unknown or doesn't
// fit. Grant and LocalServers::Give use it. A feature should call Grant, which also informs the client and handles the
// overflow.
bool Give(CGameUser& user, Gift gift, int amount, uint32_t id);

}  // namespace localserver
