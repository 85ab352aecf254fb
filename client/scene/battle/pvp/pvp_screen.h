#pragma once

#include "engine/tree/layer.h"

class CMap;

// What lies over a fight between players, which a server runs. In the arena the player steers one hero with a stick and
// buttons, and sees the portraits of both sides. The player watches the other fights, with the portraits of the
// player's own heroes. CEV_SERVER_FIGHT reports the progress of the fight, and the screen ends it with the result.
engine::Ref<engine::Layer> CreatePvpScreen(CMap& map);
