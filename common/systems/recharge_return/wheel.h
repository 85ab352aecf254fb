#pragma once

#include <vector>

class CGameUser;

// The diamonds on the sectors of the recharge-return wheel, as the scripts have them. Empty when they fail.
std::vector<int> WheelNumbers();

int SpinsLeft(const CGameUser& user);       // spins earned by buying diamonds; never below 0
int SpinsLeftToday(const CGameUser& user);  // according to the VIP level; never below 0
