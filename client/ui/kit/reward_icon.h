#pragma once

#include <string>

#include "common/model/reward.h"
#include "engine/widgets/widget.h"

// How a reward code looks, whether it names a currency, an item or a hero.
//
//     cell.Replace(kIcon, CreateRewardIcon(reward));
//     cell.SetText(kName, RewardName(reward.code));
//
// A code that the tables do not know gives null or an empty name; Add and Replace take null and add nothing.

enum class ERewardTip { kOnHold, kNone };

// Of an item icon's size for every code, and anchored in its middle. A count above 1 stands in its corner.
engine::Ref<engine::Widget> CreateRewardIcon(SReward reward, ERewardTip tip = ERewardTip::kOnHold);

std::string RewardName(int32_t code);
engine::Ref<engine::Node> CreateRewardTip(int32_t code);

// The frame of a currency's small picture without a rim, for a line of text. Null for every other code.
const char* CurrencyPicture(int32_t code);
