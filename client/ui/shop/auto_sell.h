#pragma once

class CGameBaseLayer;

// Offers to sell what is only good for that, if the player has any. The offer goes with the shop's window.
void showAutoSell(CGameBaseLayer& shop);
