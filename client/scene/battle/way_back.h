#pragma once

#include "client/scene/battle/battle_mode.h"

// How the player leaves a fight that runs on the servers, which may take a while to let the player go. Then the hall of
// its mode opens, unless the player goes somewhere else. It also opens when the servers end the fight by themselves.
void NoteWayBack(SBattleMode::ELeave how);
