#pragma once

#include <optional>
#include <vector>

#include "common/model/reward.h"

// The gifts for one of a player's first days, counted from 0. Nothing when the script returns none. Never more than the
// window can show.
std::optional<std::vector<SReward>> DayGift(int day);
