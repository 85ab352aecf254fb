#pragma once

#include "common/model/user/line_up.h"
#include "common/systems/hero/sent_hero.h"

class CGameUser;

namespace localserver {

// What a client names as its line-up may be anything.
// heroes that the player has, each only once
bool IsOwnLineUp(const CGameUser& user, const LineUp& lineUp, int lowestLevel = 0);
bool IsOwnTeam(const CGameUser& user, const LineUp& lineUp, int lowestLevel);  // and there is at least one

// The heroes whose copies fight on the client.
SSentFighters FightersOf(const CGameUser& user, const LineUp& lineUp);

}  // namespace localserver
