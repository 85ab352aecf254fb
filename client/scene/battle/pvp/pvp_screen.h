#pragma once

#include "engine/tree/layer.h"

class CMap;

// What lies over a fight between players, which a server runs. In the arena the player steers one hero with a stick and
// buttons, and sees the heads of both sides; the other fights he watches, with the heads of his own heroes. It hears by
// CEV_SERVER_FIGHT how the fight goes, and ends it with the result.
engine::Ref<engine::Layer> CreatePvpScreen(CMap& map);
