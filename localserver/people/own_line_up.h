#pragma once

#include "common/model/user/line_up.h"

namespace qo_lib {
class QoPacket;
}

class CGameUser;

namespace localserver {

// What a client names as its line-up may be anything.
// heroes that the player has, each only once
bool IsOwnLineUp(const CGameUser& user, const LineUp& lineUp, int lowestLevel = 0);
bool IsOwnTeam(const CGameUser& user, const LineUp& lineUp, int lowestLevel);  // and there is at least one

// The copies with which the client fights.
void WriteFighters(const CGameUser& user, const LineUp& lineUp, qo_lib::QoPacket& out);

}  // namespace localserver
