#pragma once

#include "localserver/people/growth.h"

namespace localserver {

// Gives a user who has nothing yet what a new role starts with on that server. The server's file is read each time, so
// a change applies to the next role. An error names the file and the place in it.
[[nodiscard]] Complaint Endow(CGameUser& user, int serverId);

// The first mistake in such a file, before anybody needs it. It doesn't try whether the values are possible.
[[nodiscard]] Complaint CheckNewRoleFile(const char* file);

}  // namespace localserver
