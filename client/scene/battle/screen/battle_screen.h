#pragma once

#include "engine/tree/layer.h"

class CMap;
class CMapScene;

// What lies over a battle: its heads, counters and controls. It leads the fight from wave to wave and ends it with the
// result. The scene makes it once, and adds it above the creatures; it finds map and scene through the system "map".
engine::Ref<engine::Layer> CreateBattleScreen(CMap& map);
