#pragma once

class CGameBaseLayer;

// Offers to sell the items that are only good for selling, if the player has any. The question closes with the shop's
// window.
void showAutoSell(CGameBaseLayer& shop);
