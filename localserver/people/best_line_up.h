#pragma once

#include "common/model/user/line_up.h"

namespace localserver {

// A user's five strongest heroes, from front to back: the team of a player who hasn't chosen one.
LineUp BestLineUp(const CGameUser& user);

}  // namespace localserver
