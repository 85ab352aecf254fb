#pragma once

#include <optional>
#include <vector>

#include "common/model/reward.h"

// What a player gets on one of his first days, counted from 0; nothing when the script does not tell. It is never more
// than the window can show.
std::optional<std::vector<SReward>> DayGift(int day);
