#pragma once

#include "engine/tree/node.h"

// The choice of a camp, which lies over the map as long as the player has none. The way back stays free.
void OpenJoinPanel(engine::Node& map);
void CloseJoinPanel(engine::Node& map);
