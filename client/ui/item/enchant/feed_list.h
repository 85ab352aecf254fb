#pragma once

#include <vector>

class CGameUser;

// The grids of the bag whose items can be fed to a piece of equipment: those that the settings name, from the last grid
// to the first, and then all others from the first to the last.
std::vector<int> FeedList(const CGameUser& user);
