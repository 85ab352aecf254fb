#pragma once

#include "localserver/people/growth.h"

namespace localserver {

// Gives a user who has nothing yet what a new role begins with on that server. The server's file is read anew each
// time, so an edit counts from the next role on. A complaint names the file and the place in it.
[[nodiscard]] Complaint Endow(CGameUser& user, int serverId);

}  // namespace localserver
