#pragma once

#include <vector>

class CGameUser;

// The grids of the bag whose items can be used to enchant a piece of equipment: first those that the settings name,
// from the last grid to the first, and then all others from the first to the last.
std::vector<int> FeedList(const CGameUser& user);
