#pragma once

class CGameBaseLayer;

// Asks, on the golden hand's window, whether the player wants this many uses at once.
void ConfirmSeveralUses(CGameBaseLayer& window, int uses, int cost, int gold);
