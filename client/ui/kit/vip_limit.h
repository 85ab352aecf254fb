#pragma once

#include <string>

// Why the player can't buy or do more of something today, in the words of the script GetFuncTip. It has a number for
// each thing that a VIP level limits.
//
//     constexpr int kDuels = 6;
//     if (code == kLbsNoMorePurchases) ShowVipLimit(kDuels, EVipLimit::kUsedUp);
enum class EVipLimit { kNone = 1, kUsedUp = 2 };  // the level allows none, or today's are used up

std::string VipLimitText(int thing, EVipLimit limit);  // empty when the script fails
void ShowVipLimit(int thing, EVipLimit limit);
