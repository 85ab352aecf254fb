#pragma once

#include "engine/tree/layer.h"

class CMap;

// What lies over a battle: portraits, counters and controls. It leads the fight from wave to wave and ends it with the
// result. The scene creates it once, and adds it above the creatures. It finds map and scene through the system "map".
engine::Ref<engine::Layer> CreateBattleScreen(CMap& map);
