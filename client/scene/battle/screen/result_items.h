#pragma once

#include <vector>

#include "common/model/reward.h"
#include "engine/tree/node.h"

// The items from a fight, side by side in a strip that can be dragged. Equal ones are added up.
engine::Ref<engine::Node> CreateResultItems(const std::vector<SReward>& items);
