#pragma once

#include <string>

class CGameUser;

// The user's full form that both ends know, with the data of the features. It leaves out the drop counters and the
// misses at the pond, which only the servers use, and the times of the next free draws, which each end sets by its own
// clock.
std::string WholeForm(CGameUser& user);
