#pragma once

#include <cstdint>

// What the window of the draws and the popup with the prizes share.

enum class EFullBag { kAskFirst, kIgnore };  // what finds no room comes by mail

// Draws at the current price, or tells the player why that isn't possible.
void Draw(uint8_t kind, bool ten, EFullBag fullBag);
void ShowVipLotteryError(uint8_t error);  // an EVipLotteryError
