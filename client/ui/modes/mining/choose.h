#pragma once

class CGameBaseLayer;

// Asks what a new mine should yield and for how long, and then for its heroes.
void ChooseMine(CGameBaseLayer& hall);
