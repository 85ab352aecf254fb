#pragma once

#include "client/scene/battle/battle_mode.h"

// How the player leaves a fight of which only the servers let him go; they may need a while. Then the hall of its mode
// opens, unless he goes elsewhere. It also opens for one whom they let go by themselves.
void NoteWayBack(SBattleMode::ELeave how);
