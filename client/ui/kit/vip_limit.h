#pragma once

#include <string>

// Why the player can't buy or do more of something today, in the words of the script GetFuncTip.
//
//     if (code == kLbsNoMorePurchases) ShowVipLimit(EVipThing::kDuels, EVipLimit::kUsedUp);

// What a VIP level limits, as the scripts number it.
enum class EVipThing {
    kTowerResets = 1,
    kFastClimbs = 2,
    kStagePlays = 3,
    kWorships = 4,
    kArenaFights = 5,
    kDuels = 6,
    kSkillPoints = 7,
    kPlunders = 8,
    kWorldBoss = 9,
    kLadderFights = 10,
    kVipDraw = 11,
};
enum class EVipLimit { kNone = 1, kUsedUp = 2 };  // the level allows none, or today's are used up

std::string VipLimitText(EVipThing thing, EVipLimit limit);  // empty when the script fails
void ShowVipLimit(EVipThing thing, EVipLimit limit);
