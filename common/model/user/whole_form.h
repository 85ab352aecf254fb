#pragma once

#include <string>

class CGameUser;

// The user's full form as both ends have it, with what the features tell beside it: without the drop counters, which
// only the servers draw, and the times of the next free draws, which each end sets by its own clock.
std::string WholeForm(CGameUser& user);
