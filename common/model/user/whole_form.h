#pragma once

#include <string>

class CGameUser;

// The user's full form as both ends have it, with what the features tell beside it. It leaves out the drop counters and
// the misses at the pond, which only the servers draw, and the times of the next free draws, which each end sets by its
// own clock.
std::string WholeForm(CGameUser& user);
