#pragma once

#include "engine/tree/node.h"

// The choice of a camp. It lies over the map while the player has none, but doesn't cover the way back.
void OpenJoinPanel(engine::Node& map);
void CloseJoinPanel(engine::Node& map);
