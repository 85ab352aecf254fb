#pragma once

#include "client/scene/battle/battle_mode.h"
#include "qo_lib/event.h"

class CMap;

namespace engine {
class Node;
}

// Shows over a battle's screen what the fight has brought, and the ways out of it. The mode tells what there is to
// show, and hears of the end once; of the ways out the player can take only one.
void ShowResultScreen(engine::Node& battleScreen, CMap& map, bool isTimeUp = false);

// The player's way out of the fight, as defined by its mode. What follows in the city: ui/modes/after_fight.cpp.
void LeaveFight(SBattleMode::ELeave how);
extern qo_lib::QoEventDefine CEV_LEAVES_FIGHT;  // int SBattleMode::ELeave: the player is about to leave
