#pragma once

#include "common/model/user/line_up.h"

namespace localserver {

// A user's five strongest heroes, from the front to the back: the team of somebody who has chosen none.
LineUp BestLineUp(const CGameUser& user);

}  // namespace localserver
