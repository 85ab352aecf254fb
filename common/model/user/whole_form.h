#pragma once

#include <string>

class CGameUser;

// The user's full form as both ends have it: without the drop counters, which only the servers draw, and with what the
// features tell beside it.
std::string WholeForm(CGameUser& user);
