#pragma once

#include <string>

#include "common/systems/group/group_system.h"

// "Health +540": what a group's value really brings each of its heroes when all of them fight together.
std::string GroupBonusText(int attributeCode, int value);
std::string GroupNeedText(int needColor);  // what colour all its heroes must have for the next level

// Why a bond can't be raised. The colour level is the one that its heroes need.
void ShowGroupError(EGroupError error, int needColor);
